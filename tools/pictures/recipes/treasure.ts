/*
 * Draws prizes and ranks as SVG: a mystery box that can be shown at any stage of opening, a closed
 * and an open chest, and a shield. A metal passed to each of them supplies the colours, so one set
 * of shapes serves all ranks of prize. Depth comes from the order of the markup, with a dark
 * shadow and a white rim first, then surfaces, then fittings. The box derives all its movement
 * from a single number, without any state between frames.
 */
import { type Art, art, down, finished, glow, letters, lit, put, rays, round, sparkle } from '../kit/kit.ts';

/**
 * Tones from light to dark for one material; `edge` also serves as the dark lower side of raised
 * parts.
 */
export interface Metal {
  light: string;
  face: string;
  shade: string;
  edge: string;
  /** Colour of the text or symbol on the front. */
  mark: string;
  glow: string;
}

/**
 * `satisfies` checks the colours of each entry and still keeps the exact names as keys.
 */
export const metals = {
  copper: {
    light: '#F7BE92',
    face: '#D98A52',
    shade: '#B5652F',
    edge: '#7E3F15',
    mark: '#fff',
    glow: '#FFC79A',
  },
  silver: {
    light: '#E6ECFC',
    face: '#C9D3EE',
    shade: '#9AA7D1',
    edge: '#65719E',
    mark: '#6A4CE0',
    glow: '#E8EEFF',
  },
  gold: {
    light: '#FFF0A0',
    face: '#FFC72E',
    shade: '#F0960F',
    edge: '#A85B04',
    mark: '#fff',
    glow: '#FFF0A0',
  },
  blue: {
    light: '#8FD8FF',
    face: '#34AAFF',
    shade: '#1D7FDB',
    edge: '#0F4C96',
    mark: '#fff',
    glow: '#B8E6FF',
  },
  pearl: {
    light: '#EFE3FF',
    face: '#B79CF5',
    shade: '#8A67DE',
    edge: '#5635A8',
    mark: '#fff',
    glow: '#EBDDFF',
  },
} satisfies Record<string, Metal>;

/**
 * Half of the stroke lies inside the shape, so the rim shows 4 units wide.
 */
const white = 'stroke="#fff" stroke-width="8" stroke-linejoin="round"';

/**
 * Draws a mystery box, seen slightly from above. `open` runs from 0 (closed) to 1 (lid off and light rising). In
 * between, the box is squeezed before the lid springs open.
 */
export function mysteryBox(metal: Metal, open = 0): Art {
  // Half a sine wave: 0 when closed, 1 at open = 0.175 and 0 again at 0.35.
  const squeeze = open > 0 && open < 0.35 ? Math.sin((open / 0.35) * Math.PI) : 0;
  // The lid starts at 0.3, a little before the squeeze has ended, so the two movements run into
  // each other.
  const flight = Math.max(0, (open - 0.3) / 0.7);
  // Starts fast and slows down. At open = 0.65 the flight is 0.5 and the rise is already 0.75.
  const rise = 1 - (1 - flight) ** 2;
  const base = 'M31 62H109L104 104Q103 111 96 111H44Q37 111 36 104Z';
  const lid =
    'M30 44 40 33Q42 31 45 31H95Q98 31 100 33L110 44Q114 47 114 51V58Q114 65 107 65H33Q26 65 26 58V51Q26 47 30 44Z';
  // Turns around a point near the right end of the lid, by up to 19 degrees, while it moves 8 to
  // the right and 15 up.
  const lidAt = `translate(${round(rise * 8)} ${round(squeeze * 5 - rise * 15)}) rotate(${round(rise * 19)} 108 60)`;
  // Scales around the bottom at y = 111, so the box stays on the ground. At the full squeeze its
  // upper edge sinks by 49 * 0.1 = 4.9, which matches the 5 that the lid sinks, and no gap opens
  // between them.
  const pressed =
    squeeze > 0
      ? `translate(70 111) scale(${round(1 + squeeze * 0.06)} ${round(1 - squeeze * 0.1)}) translate(-70 -111)`
      : '';
  const question = letters('?', 30, 34, metal.mark, { edge: metal.edge, thickness: 3 });
  // Fades in with the rise and is drawn first, so that it shines from behind the box.
  const light =
    rise > 0
      ? `<g opacity="${round(rise)}">${rays(70, 62, 74, 9, { colour: metal.glow, strength: 1, turn: 0.16, start: 0.25 })}<circle cx="70" cy="56" r="40" fill="${glow(70, 56, 40, ['#fff', 0, 0.95], [metal.glow, 0.5, 0.6], [metal.glow, 1, 0])}"/></g>`
      : '';
  // Begins at a rise of 0.3, about open = 0.41. The stars then grow and drift upwards; the first
  // goes from y = 40.6 to 28.
  const sparkles =
    rise > 0.3
      ? `<path fill="#fff" stroke="${metal.glow}" stroke-width="1.5" d="${sparkle(50, 46 - rise * 18, 7 * rise)}${sparkle(74, 40 - rise * 22, 9 * rise)}${sparkle(92, 52 - rise * 8, 5 * rise)}"/>`
      : '';
  const lidParts =
    `<path d="${lid}" fill="${metal.edge}" transform="translate(0 2)"/><path d="${lid}" fill="${metal.light}"/>` +
    `<path d="M26 52Q26 47 31 47H109Q114 47 114 52V58Q114 65 107 65H33Q26 65 26 58Z" fill="${down(metal.face, metal.shade)}"/>` +
    `<path d="M60 31H80L83 47H57Z" fill="#fff" fill-opacity=".55"/><path d="M57 47H83V65H57Z" fill="#fff" fill-opacity=".28"/><path d="M33 51.5H50" stroke="#fff" stroke-opacity=".7" stroke-width="3" stroke-linecap="round"/>`;
  // The question mark belongs to the front, so it is squeezed along with the box.
  const front =
    `<path d="${base}" fill="${down(metal.face, metal.shade)}"/><path d="M58 62H82L80 111H60Z" fill="#fff" fill-opacity=".22"/>` +
    `<path d="M37.5 100Q38 111 46 111H94Q102 111 102.5 100 101 106 94 106H46Q39 106 37.5 100Z" fill="${metal.edge}" opacity=".45"/>${put(question, 70, 88, 30)}`;
  // Once the lid lifts, a bright opening that widens with the rise replaces the shadow which the
  // closed lid casts on the front.
  const rim =
    rise > 0
      ? `<path d="M31 62H109L107 69H33Z" fill="${metal.light}"/><ellipse cx="70" cy="62" rx="${round(38 * rise)}" ry="7" fill="#fff" fill-opacity=".85"/>`
      : `<path d="M31 62H109L108.5 69H31.5Z" fill="${metal.edge}" opacity=".4"/>`;
  // While closed, the lid's white rim is drawn before the front, or it would cut a white line
  // between lid and box. When the lid has left, its rim moves to the lid's own group and covers
  // what is behind it. The outer scale of 0.9 leaves room around the box for the flying lid.
  return art(
    140,
    120,
    `<g transform="translate(70 116) scale(.9) translate(-70 -116)">${light}<g transform="${pressed}"><path d="${base}" fill="#15123A" stroke="#15123A" stroke-width="8" stroke-linejoin="round" opacity=".38" transform="translate(0 3)"/><path d="${base}" fill="#fff" ${white}/>` +
      `${rise === 0 ? `<path d="${lid}" fill="#fff" ${white} transform="${lidAt}"/>` : ''}${front}${rim}</g>` +
      `<g transform="${lidAt}">${rise > 0 ? `<path d="${lid}" fill="#fff" ${white}/>` : ''}${lidParts}</g>${sparkles}</g>`,
  );
}

/**
 * The body begins at y = 74, where the closed lid ends, so the two outlines meet.
 */
const chestBody = 'M22 74H138V122Q138 132 128 132H32Q22 132 22 122Z';
const chestLid = 'M18 74V58Q18 26 52 26H108Q142 26 142 58V74Z';

/**
 * Takes paths without paint of their own, as the groups give them their colours. Both parts of a
 * chest go in together, so one rim surrounds them and none runs along the seam.
 */
const chestCut = (outlines: string) =>
  `<g stroke="#15123A" stroke-width="9" stroke-linejoin="round" fill="#15123A" opacity=".38" transform="translate(0 4)">${outlines}</g><g fill="#fff" stroke="#fff" stroke-width="9" stroke-linejoin="round">${outlines}</g>`;

/**
 * Draws two straps 16 wide down to the bottom at y = 132. They cover 34 to 50 and 110 to 126,
 * mirrored around the middle of the chest at 80. `top` and the heights of the rivets differ
 * between the closed and the open chest.
 */
function fittings(metal: Metal, top: number, rivets: number[]): string {
  return [34, 110]
    .map(
      (x) =>
        `<path d="M${x} ${top}H${x + 16}V132H${x}Z" fill="${lit(metal.light, metal.face, metal.shade)}"/><path d="M${x + 16} ${top}V132" stroke="${metal.edge}" stroke-width="1.5"/>` +
        `<g fill="${metal.light}">${rivets.map((y) => `<circle cx="${x + 8}" cy="${y}" r="2.6"/>`).join('')}</g>`,
    )
    .join('');
}

const boards = () =>
  `<path d="${chestBody}" fill="${down('#A9602B', '#7B3E17')}"/><path d="M22 92H138M22 112H138" stroke="#5C2B0E" stroke-opacity=".6" stroke-width="2.5"/>`;

/**
 * Reaches from y = 60 to 102, across the seam, so it has to be drawn after lid, boards and band.
 */
const lock = (metal: Metal) =>
  `<path d="M64 60H96V84Q96 98 80 102 64 98 64 84Z" fill="${metal.edge}" transform="translate(0 2.5)"/><path d="M64 60H96V84Q96 98 80 102 64 98 64 84Z" fill="${lit(metal.light, metal.face, metal.shade)}"/><path d="M80 72a5.5 5.5 0 0 1 3 10l1.5 8h-9l1.5-8a5.5 5.5 0 0 1 3-10Z" fill="#3A1A55"/>`;

/** A closed wooden chest with fittings of the prize's metal. */
export function chest(metal: Metal): Art {
  // The band from 68 to 80 is drawn over the straps, and the rivets at 40, 62, 92 and 120 keep
  // clear of it.
  return art(
    160,
    146,
    chestCut(`<path d="${chestBody}"/><path d="${chestLid}"/>`) +
      boards() +
      `<path d="${chestLid}" fill="${down('#D98A45', '#A55A28')}"/><path d="M24 46H136M19 60H141" stroke="#7B3E17" stroke-opacity=".6" stroke-width="2.5"/><path d="M38 35Q44 31.5 54 31.5H96" fill="none" stroke="#FFD9A3" stroke-opacity=".7" stroke-width="4" stroke-linecap="round"/>` +
      fittings(metal, 27, [40, 62, 92, 120]) +
      `<path d="M18 68H142V80H18Z" fill="${down(metal.light, metal.face)}"/><path d="M18 80H142" stroke="${metal.edge}" stroke-width="3"/>${lock(metal)}`,
  );
}

/** The chest with its lid thrown back, full to the brim. */
export function openChest(metal: Metal): Art {
  const lid = 'M18 70V36Q18 8 50 8H110Q142 8 142 36V70Z';
  // Position and tilt of each coin. Later coins lie in front of earlier ones.
  const heap = [
    [44, 66, -14],
    [116, 66, 12],
    [62, 58, 8],
    [98, 58, -10],
    [80, 52, 0],
    [80, 68, 6],
  ] as const;
  // The inside of the lid, the glow and the coins come before the boards and the band, which hide
  // the lower parts of the coins so that they seem to lie in the chest. The straps start at 78,
  // behind the band that ends at 81.
  return art(
    160,
    146,
    chestCut(`<path d="${chestBody}"/><path d="${lid}"/>`) +
      `<path d="${lid}" fill="${down(metal.light, metal.face)}"/><path d="M26 70V38Q26 16 52 16H108Q134 16 134 38V70Z" fill="${down('#6B3413', '#3B1B0A')}"/>` +
      `<circle cx="80" cy="62" r="56" fill="${glow(80, 62, 56, [metal.glow, 0, 0.95], [metal.glow, 1, 0])}"/>` +
      heap.map(([x, y, tilt]) => put(finished('coin'), x, y, 30, { tilt })).join('') +
      boards() +
      fittings(metal, 78, [92, 120]) +
      `<path d="M18 70H142V81H18Z" fill="${down(metal.light, metal.face)}"/><path d="M18 81H142" stroke="${metal.edge}" stroke-width="3"/>${lock(metal)}`,
  );
}

/** A shield between laurels, its middle left plain for a rank. */
export function rankShield(metal: Metal): Art {
  const shield = 'M28 6Q38 11 47 10V29Q47 43 28 50 9 43 9 29V10Q18 11 28 6Z';
  // Turns the leaf around its own centre, so the angle doesn't shift its place.
  const leaf = (x: number, y: number, turn: number) =>
    `<ellipse cx="${x}" cy="${y}" rx="3.4" ry="7" transform="rotate(${turn} ${x} ${y})"/>`;
  // The last three mirror the first three around x = 28: 6 becomes 50 and the turn changes its
  // sign.
  const leaves = [
    leaf(6, 20, -18),
    leaf(5.5, 32, -30),
    leaf(12, 43, -52),
    leaf(50, 20, 18),
    leaf(50.5, 32, 30),
    leaf(44, 43, 52),
  ].join('');
  // The leaves have no fill of their own, so the same markup gives the dark lower side and the
  // lighter front.
  return art(
    56,
    56,
    `<g fill="${metal.edge}" transform="translate(0 1.5)">${leaves}</g><g fill="${metal.shade}">${leaves}</g>` +
      `<path d="${shield}" fill="${metal.edge}" transform="translate(0 2)"/><path d="${shield}" fill="${metal.light}"/><path d="M28 10Q37 14 43.5 13.8V29Q43.5 40 28 46 12.5 40 12.5 29V13.8Q19 14 28 10Z" fill="${down(metal.face, metal.shade)}"/>`,
  );
}
