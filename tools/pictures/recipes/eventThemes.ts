import type { EventTheme } from '../../../src/ui/pictures/pictureNames.ts';
import { type Art, art, glow, lettering, put, rays, sticker } from '../kit/kit.ts';
import { token } from './events.ts';
import type { Recipes } from './recipe.ts';
import { citrine, lemon } from './words.ts';

type Colours = [ground: string, ray: string];
const green: Colours = ['#12A150', '#2FC46B'];
const violet: Colours = ['#6D3BEA', '#8B5BFF'];

/**
 * Returns a card's upper half: objects at both sides, an empty middle for name and words, and free corners for
 * labels.
 */
const scene = ([ground, ray]: Colours, left: Art, upper: Art, lower: Art) =>
  art(
    350,
    158,
    `<rect width="350" height="158" fill="${ground}"/>${rays(175, 88, 280, 12, { colour: ray, strength: 1, start: 0.4, turn: 0.13 })}` +
      `<circle cx="175" cy="88" r="150" fill="${glow(175, 88, 150, ['#fff', 0, 0.3], ['#fff', 1, 0])}"/>` +
      put(left, 26, 112, 96, { tilt: -12 }) +
      put(upper, 322, 80, 74, { tilt: 10 }) +
      put(lower, 300, 132, 50, { tilt: -8 }),
    'fill',
  );

const rush = (title: string | string[], left: string, right: string) => ({
  bg: () => scene(green, sticker(left), sticker(right), token()),
  title: () => lettering(title, 262, 66, { coats: lemon, rim: 9, white: 3.6, slant: 10 }),
});

const riddle = (title: string | string[], left: string, right: string) => ({
  bg: () => scene(violet, sticker(left), sticker('detective'), sticker(right)),
  title: () => lettering(title, 262, 66, { coats: citrine, rim: 9, white: 3.6, bounce: 2 }),
});

const events: Record<EventTheme, ReturnType<typeof rush>> = {
  rush_food: rush('HUNGRY HURRY', 'pizza', 'doughnut'),
  rush_animals: rush(['TAILS ON', 'THE RUN'], 'penguin', 'butterfly'),
  rush_travel: rush(['WHEELS, WINGS', 'AND WAVES'], 'rocket', 'sailboat'),
  rush_play: rush(['ALL PLAY', 'NO TIME'], 'soccer-ball', 'guitar'),
  rush_sky: rush('LOOK UP!', 'flying-saucer', 'ringed-planet'),
  riddle_animals: riddle(['ANIMAL', 'GOSSIP'], 'fox', 'snail'),
  riddle_fairy_tales: riddle(['ONCE UPON', 'A RIDDLE'], 'castle', 'crown'),
  riddle_vacation: riddle(['POSTCARDS', 'WITH A HOLE'], 'palm-tree', 'luggage'),
  riddle_head_to_toe: riddle(['FROM HEAD', 'TO TOE'], 'socks', 'ear'),
  riddle_home: riddle(['WHAT THE', 'HOUSE KNOWS'], 'couch-and-lamp', 'spoon'),
};

export const themes = Object.fromEntries(
  Object.entries(events).flatMap(([theme, { bg, title }]) => [
    [`events/${theme}_bg`, bg],
    [`events/${theme}_title`, title],
  ]),
) as Recipes<`events/${EventTheme}_${'bg' | 'title'}`>;
