import { readFileSync } from 'node:fs';
import type { Argb } from '../../src/records/DrawingCommand.ts';

interface IconSet {
  readonly icons: Readonly<Record<string, { readonly body: string }>>;
  readonly aliases?: Readonly<Record<string, { readonly parent: string }>>;
}
interface PricedWord {
  readonly word: string;
  readonly colors: readonly Argb[];
}

/** What the drawing library knows about a word before anybody draws it. */
export interface WordPicture {
  readonly word: string;
  /** Stroked shapes on 24 by 24 units. */
  readonly body: string;
  readonly colors: readonly Argb[];
  /** Which colour each stroke gets, where the word's own order doesn't do. */
  readonly plan?: string;
}

const read = (path: string) => readFileSync(new URL(`../../${path}`, import.meta.url), 'utf8');

/** Every word of the list with the line picture that shows it. */
export function wordPictures(): WordPicture[] {
  const colors = wordColors();
  const sets = new Map<string, IconSet>();
  const seen = new Set<string>();
  return read('assets/drawings/words.txt')
    .split('\n')
    .filter((line) => line && !line.startsWith('#'))
    .map((line) => {
      const [word = '', picture = '', plan] = line.split(' ');
      const [setName = '', name = ''] = picture.split('/');
      const set = sets.get(setName) ?? JSON.parse(read(`node_modules/@iconify-json/${setName}/icons.json`));
      sets.set(setName, set);
      const body = set.icons[name]?.body ?? set.icons[set.aliases?.[name]?.parent]?.body;
      const wordsOwn = colors.get(word);
      if (!body) throw new Error(`There is no line picture ${picture}`);
      if (!wordsOwn) throw new Error(`${word} is no word of the game`);
      if (seen.has(word)) throw new Error(`${word} is there twice`);
      seen.add(word);
      return { word, body, colors: wordsOwn, plan };
    });
}

function wordColors(): Map<string, readonly Argb[]> {
  const { packs } = JSON.parse(read('assets/data/sources/word_packs.json')) as { packs: PricedWord[][] };
  const categories = JSON.parse(read('assets/data/sources/special_category_words.json')) as {
    word_list: Record<string, { words: PricedWord[] }>;
  }[];
  const special = categories.flatMap((category) =>
    Object.values(category.word_list).flatMap(({ words }) => words),
  );
  return new Map([...special, ...packs.flat()].map(({ word, colors }) => [word, colors]));
}
