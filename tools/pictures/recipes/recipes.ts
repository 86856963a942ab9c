/*
 * Gathers the pictures' recipes from their modules into one list of names and drawing functions.
 * Single pictures pass through a table whose type demands a recipe for each name, while sequences
 * are expanded into one recipe per frame. Building the list calls none of these recipes, so
 * drawing is left to whoever uses it.
 */
import { frameNames, type PictureName, type SinglePicture } from '../../../src/ui/pictures/pictureNames.ts';
import { faceNames, type SequenceName } from '../../../src/ui/pictures/pictureSets.ts';
import { finished, plain } from '../kit/kit.ts';
import { backdrops } from './backdrops.ts';
import { badges } from './badges.ts';
import { boostPictures } from './boosts.ts';
import { canvasLines } from './canvasLines.ts';
import { chat } from './chat.ts';
import { coaching } from './coaching.ts';
import { controls } from './controls.ts';
import { events } from './events.ts';
import { themes } from './eventThemes.ts';
import { films } from './frames.ts';
import { groups } from './groups.ts';
import { home } from './home.ts';
import { penciloPoses } from './pencilo.ts';
import type { Recipe, Recipes } from './recipe.ts';
import { scenery } from './scenery.ts';
import { words } from './words.ts';

// The compiler reports a picture name without a recipe.
const singles: Recipes<SinglePicture> = {
  ...backdrops,
  ...boostPictures,
  ...canvasLines,
  ...chat,
  ...coaching,
  ...controls,
  ...events,
  ...groups,
  ...home,
  ...penciloPoses,
  ...scenery,
  ...words,
  grey_page_bg: () => finished('page-grey'),
  reward_splash: () => finished('splash'),
};

/**
 * Passes progress from 0 to 1 including both ends: five frames get 0, 0.25, 0.5, 0.75 and 1. A
 * sequence needs at least two frames, since one would give 0 / 0.
 */
const frames = (Object.keys(films) as SequenceName[]).flatMap((sequence) =>
  frameNames(sequence).map((name, index, all): [PictureName, Recipe] => [
    name,
    () => films[sequence](index / (all.length - 1), index, all.length),
  ]),
);

/**
 * `Object.entries` widens keys to strings, hence the casts.
 */
export const recipes: [PictureName, Recipe][] = [
  ...(Object.entries(singles) as [SinglePicture, Recipe][]),
  ...(Object.entries(badges) as [PictureName, Recipe][]),
  ...(Object.entries(themes) as [PictureName, Recipe][]),
  ...faceNames.map((name): [PictureName, Recipe] => [`faces/${name}`, () => plain(name)]),
  ...frames,
];
