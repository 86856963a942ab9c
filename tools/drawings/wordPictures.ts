import { readFileSync } from 'node:fs';
import type { Argb } from '../../src/records/DrawingCommand.ts';
import { type Icon, icon } from './icons.ts';

interface PricedWord {
  readonly word: string;
  readonly colors: readonly Argb[];
}

/** Everything that is needed to draw a word for the drawing library. */
export interface WordPicture {
  readonly word: string;
  /** Stroked shapes in a square of 24 by 24 units. */
  readonly picture: Icon;
  readonly colors: readonly Argb[];
  /** Colour of each stroke, where the word's own order of colours doesn't fit. */
  readonly plan?: string;
}

const read = (path: string) => readFileSync(new URL(`../../${path}`, import.meta.url), 'utf8');

/** Returns the lines of a list in `assets/drawings/`, each split into the word and its values. */
export const listedWords = (list: 'words' | 'outlines'): string[][] =>
  read(`assets/drawings/${list}.txt`)
    .split('\n')
    .filter((line) => line && !line.startsWith('#'))
    .map((line) => line.split(' '));

/** Returns every word of the list with the line picture that shows it. */
export function wordPictures(): WordPicture[] {
  const colors = wordColors();
  const seen = new Set<string>();
  return listedWords('words').map(([word = '', picture = '', plan]) => {
    const wordsOwn = colors.get(word);
    if (!wordsOwn) throw new Error(`${word} is no word of the game`);
    if (seen.has(word)) throw new Error(`${word} is there twice`);
    seen.add(word);
    return { word, picture: icon(picture), colors: wordsOwn, plan };
  });
}

export function wordColors(): Map<string, readonly Argb[]> {
  const { packs } = JSON.parse(read('assets/data/sources/word_packs.json')) as { packs: PricedWord[][] };
  const categories = JSON.parse(read('assets/data/sources/special_category_words.json')) as {
    word_list: Record<string, { words: PricedWord[] }>;
  }[];
  const themes = JSON.parse(read('assets/data/daily_themes.json')) as { words: PricedWord[] }[];
  const special = categories.flatMap((category) =>
    Object.values(category.word_list).flatMap(({ words }) => words),
  );
  const daily = themes.flatMap(({ words }) => words);
  return new Map([...daily, ...special, ...packs.flat()].map(({ word, colors }) => [word, colors]));
}
