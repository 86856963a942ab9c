/*
 * Provides the pictures that consist mainly of words: praise, titles, ribbons and a plain version
 * of the logo. Most are a single call with a text, a size and a style, and the rest place several
 * such pieces or stickers on a common page. Small factories return functions, so a table entry is
 * either such a result or an arrow function, and the table can be read without drawing anything.
 * Later pieces on a page lie over earlier ones.
 */
import { sticker } from '../kit/emoji.ts';
import { type Coats, ice, type LetteringStyle, lettering, letters } from '../kit/lettering.ts';
import { type Cloth, copperCloth, goldCloth, redCloth, ribbon, silverCloth } from '../kit/shapes.ts';
import { type Art, across, art, finished, framed, glow, put } from '../kit/svg.ts';

/**
 * Returns a recipe instead of a picture, so the praise texts share one size and style and are
 * drawn on demand.
 */
const praise = (text: string) => () =>
  lettering(text, 300, 50, { rim: 11, white: 4.4, drop: 4, bounce: 2, swell: 0.12 });

/**
 * Shared by small titles; one of them spreads it and adds other coats.
 */
const small: LetteringStyle = { rim: 9, white: 3.6, drop: 3.4, bounce: 1.5, swell: 0.1 };

/**
 * A function, unlike the constant coats below, so `across` runs anew for each picture that uses
 * it.
 */
const rainbow = (): Coats => ({
  face: across('#FF6B6B', '#FFA63D', '#FFD93D', '#5BD973', '#42B4FF', '#B07BFF'),
  rim: ['#3A2C9C', '#241A6B'],
  ground: '#15113B',
});

export const lemon: Coats = {
  face: ['#FFFBC9', '#FFEC5C', '#FFD21F', '#FF9A1F'],
  rim: ['#0E8F45', '#05602B'],
  ground: '#063A1C',
};
/**
 * Differs from `lemon` in the last face colour, the rim and the ground; the two share the upper
 * three tones of the face.
 */
export const citrine: Coats = {
  face: ['#FFFBC9', '#FFEC5C', '#FFD21F', '#FFAA1F'],
  rim: ['#8A4BFF', '#4A1BC0'],
  ground: '#220A66',
};

/**
 * Sizes the text as fractions of the ribbon and sets it slightly above the middle. On a ribbon of
 * 90 by 34 the text gets 55.8 by 14.28, at y = 15.3 instead of 17.
 */
const onRibbon = (text: string, cloth: Cloth, ink: string, width: number, height: number) => () =>
  art(
    width,
    height,
    ribbon(width, height, cloth) +
      put(
        letters(text, width * 0.62, height * 0.42, ink, { arch: 0.1 }),
        width / 2,
        height * 0.45,
        width * 0.62,
      ),
  );

/** The logo in one colour, for shared pictures. */
function watermark(): Art {
  const logo = finished('logo');
  // Finds the full id of a part from its ending, since other text may come before it. Slicing at
  // the match makes this id the first one in the rest. If no id ends like this, the search gives
  // -1 and the access to the match throws.
  const part = (name: string) =>
    /id="([^"]*)"/.exec(logo.body.slice(logo.body.search(`id="[^"]*${name}"`)))![1];
  // The copied shapes are references, so the definitions they point to have to come along.
  const defs = /<defs>.*?<\/defs>/s.exec(logo.body)![0];
  // `word` and `rim` are stroke widths. The word is drawn by its stroke alone, while pencil and
  // bubble are also filled.
  const shapes = (paint: string, word: number, rim: number) =>
    `<g fill="none" stroke="${paint}" stroke-linecap="round" stroke-linejoin="round"><use href="#${part('l-word')}" stroke-width="${word}"/><use href="#${part('l-pencil')}" fill="${paint}" stroke-width="${rim}"/><use href="#${part('l-bubble')}" fill="${paint}" stroke-width="${rim}"/></g>`;
  // In the logo's coordinates and added after the flat paint, which would otherwise cover these
  // features.
  const face =
    '<g fill="#fff"><path d="M297 44H333V49H297Z"/><ellipse cx="308.5" cy="64" rx="4.6" ry="6"/><ellipse cx="323.5" cy="64" rx="4.6" ry="6"/><path d="M308.5 75h15q0 9-7.5 9t-7.5-9Z"/></g>';
  const me =
    '<path transform="translate(3)" d="M356 41V18l10.5 12L377 18v23M389 32.5h17q-.5-10-8.5-10t-8.5 9.5 9.5 9.5q4.5 0 7-2.5" fill="none" stroke="#fff" stroke-width="6.2" stroke-linecap="round" stroke-linejoin="round"/>';
  // The wide white layer comes first and the dark one on top, which leaves a white rim of (31 -
  // 18) / 2 = 6.5 around the word and (13 - 0.1) / 2 = 6.45 around pencil and bubble.
  return framed(
    { ...logo, body: defs + shapes('#fff', 31, 13) + shapes('#353671', 18, 0.1) + face + me },
    95,
    30,
  );
}

/** A ribbon at the upper edge of the drawing with the result. */
const verdict = (text: string, cloth: Cloth, ink: string) => () =>
  art(180, 73, put(onRibbon(text, cloth, ink, 124, 33)(), 90, 18, 124));

/**
 * The keys are picture names, and those with a slash include a folder. They are spread into the
 * table of single pictures, where a key that also occurs in a later module would be replaced.
 */
export const words = {
  arty_congrats_text: praise('ARTY CONGRATS!'),
  fantastic_text: praise('FANTASTIC!'),
  scrawlicious_text: praise('SCRAWLICIOUS!'),
  scrawlixful_text: praise('SCRAWLIXFUL!'),
  smarty_paints_text: praise('SMARTY PAINTS!'),
  // Two separate letterings, because each line has its own size and thickness of rim. The name is
  // added second and lies in front where they touch.
  battle_lets_scrawlix_title: () => {
    const call = lettering("LET'S", 66, 25, { rim: 8, white: 3.2, drop: 2.4, bounce: 1 });
    const name = lettering('SCRAWLIX!', 216, 42, { rim: 10, white: 4, drop: 3, bounce: 1.5, swell: 0.1 });
    return art(224, 55, put(call, 112, 10, 60) + put(name, 112, 34, 212));
  },
  bravo: () => lettering('BRAVO!', 117, 45, { rim: 10, white: 4, bounce: 3, swell: 0.14 }),
  coming_soon_img: () => lettering('COMING SOON', 153, 32, small),
  match_found: () => lettering('MATCH FOUND!', 340, 66, { rim: 12, white: 4.8, bounce: 2, swell: 0.1 }),
  congratulations: () =>
    lettering('CONGRATULATIONS!', 292, 45, { rim: 10, white: 4, drop: 3.6, bounce: 1.5, arch: 0.1 }),
  'uhh-no': () => lettering('UHH NO!', 132, 41, { coats: ice, rim: 9, white: 3.6, bounce: 5, arch: -0.08 }),
  // The greeting is lettered here, but the logo below it is the finished drawing, so a change to
  // the logo shows up here too.
  ftue_title: () => {
    const greeting = lettering('WELCOME TO', 130, 30, { rim: 8.6, white: 3.3, drop: 3, arch: 0.08 });
    return art(216, 82, put(greeting, 108, 15, 130) + put(finished('logo'), 108, 56, 166));
  },
  // An array sets one line of text per entry within the common size, so both lines share the
  // rainbow and the rims.
  ink_ftue_title: () =>
    lettering(['RECOMMENDED', 'COLORS'], 260, 84, {
      coats: rainbow(),
      rim: 11,
      white: 5,
      drop: 4,
      bounce: 2,
    }),
  // Uses the logo in its own colours; the entry after it takes the one-colour version.
  scrawlix_logo_home: () => framed(finished('logo'), 197, 62),
  scrawlix_watermark: watermark,
  reward_banner: verdict('YOU WON', goldCloth, '#8C3800'),
  you_lost_ribbon: verdict('YOU LOST', redCloth, '#fff'),

  'groups/3.0x/groups_logo': () => lettering('GROUPS', 220, 58, { bounce: 2, swell: 0.14 }),
  'groups/group_leaderboard_title': () =>
    lettering('WEEKLY RACE', 240, 48, { rim: 11, white: 4.4, bounce: 2 }),
  'quest/group_quest_title': () => lettering('GROUP QUEST', 240, 48, { rim: 11, white: 4.4, bounce: 2 }),
  'groups/introducing': () => lettering('INTRODUCING', 175, 34, { ...small, coats: ice }),
  'groups/spotlight': () =>
    art(
      250,
      110,
      `<path d="M107 0H143L238 92Q125 124 12 92Z" fill="${glow(125, 0, 118, ['#FFF6B8', 0, 0.85], ['#FFE14D', 0.6, 0.35], ['#FFE14D', 1, 0.04])}"/>` +
        `<path d="M105-2H145L150 12Q125 20 100 12Z" fill="#44468C"/><path d="M104 10Q125 18 146 10L147.5 14Q125 23 102.5 14Z" fill="#FFF6B8"/>` +
        put(lettering('SPOTLIGHT', 236, 54, { rim: 12, white: 4.6, bounce: 1.5 }), 125, 70, 236),
    ),
  'groups/leaderboard_1st_ribbon': onRibbon('1ST', goldCloth, '#8C3800', 90, 34),
  'groups/leaderboard_2nd_ribbon': onRibbon('2ND', silverCloth, '#454C78', 73, 30),
  'groups/leaderboard_3rd_ribbon': onRibbon('3RD', copperCloth, '#5C2A08', 63, 28),

  'guess_rush/coming_soon_img': () =>
    art(
      160,
      40,
      `<rect width="160" height="40" rx="20" fill="#12122F" fill-opacity=".82"/>${put(lettering('COMING SOON', 136, 30, { rim: 6, white: 2.6, drop: 2.4 }), 80, 20, 136)}`,
    ),
  'guess_rush/event_unlocked_title': () =>
    lettering('EVENT UNLOCKED!', 280, 50, { rim: 11, white: 4.4, bounce: 1.5 }),
  'guess_rush/gues_rush_title': () =>
    art(
      262,
      61,
      put(lettering('GUESS', 134, 52, { coats: lemon, rim: 10, white: 4, slant: 14 }), 67, 31, 134) +
        put(lettering('RUSH', 108, 52, { coats: lemon, rim: 10, white: 4, slant: 14 }), 207, 31, 108) +
        put(sticker('high-voltage'), 142, 29, 50, { tilt: 8 }),
    ),
  'riddle_me/riddle_me_title': () =>
    lettering('RIDDLE ME THIS', 262, 61, { coats: citrine, rim: 11, white: 4.4, bounce: 4 }),
  'guess_rush/timesup_img': () =>
    art(
      230,
      150,
      put(lettering("TIME'S UP!", 230, 62, { rim: 12, white: 4.8, bounce: 2 }), 115, 118, 230) +
        put(sticker('stopwatch'), 115, 46, 92),
    ),
  'inspiration/inspiration_logo': () =>
    art(
      260,
      112,
      put(lettering('INSPIRATION', 260, 56, { rim: 12, white: 4.6, bounce: 2 }), 130, 82, 260) +
        put(sticker('owl'), 130, 32, 64),
    ),
};
