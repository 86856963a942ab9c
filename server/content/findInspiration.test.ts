import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { wordColors } from '../../tools/drawings/wordPictures';
import { picturesForWord, searchPictures } from './findInspiration';
import { knownWords } from './inspirationPictures';

const wordsOf = (assets: readonly { readonly word: string }[]) => assets.map(({ word }) => word);

it('offers exactly the pictures that are drawn', () => {
  const drawn = ['words', 'outlines'].flatMap((list) =>
    readFileSync(new URL(`../../assets/drawings/${list}.txt`, import.meta.url), 'utf8')
      .split('\n')
      .filter((line) => line && !line.startsWith('#'))
      .map((line) => line.split(' ')[0]),
  );
  const offered = wordsOf(knownWords.filter(({ asset }) => asset));
  expect(offered.sort()).toEqual(drawn.sort());
});

it('has a picture for every word that players can draw', () => {
  const drawn = new Set(wordsOf(knownWords.filter(({ asset }) => asset)));
  const missing = [...wordColors().keys()].filter((word) => !drawn.has(word));
  expect(missing, 'Add pictures to words.txt or outlines.txt in assets/drawings/').toEqual([]);
});

it('offers the picture of the word being drawn for free, whatever it costs otherwise', () => {
  const priced = knownWords.find(({ asset }) => asset?.costType === 'coin')!.asset!;
  const { assets, recommendedAssets } = picturesForWord(priced.word, 50);
  expect(assets).toEqual([{ ...priced, costType: 'free', cost: 0 }]);
  expect(wordsOf(recommendedAssets)).not.toContain(priced.word);
});

it('finds related pictures for a word without one, and nothing for an unknown word', () => {
  const plain = knownWords.find(({ word, asset }) => !asset && picturesForWord(word, 5).assets.length > 0)!;
  expect(picturesForWord(plain.word, 5).assets[0]?.costType).toBe('free');
  expect(picturesForWord('XYZZY', 5)).toEqual({ assets: [], recommendedAssets: [] });
});

it.each([
  ['cat house', 'CAT'],
  ['cats house', 'CAT'],
  [' Cat, house', 'CAT'],
  ['rainb house', 'RAINBOW'],
  ['xyzzy house', undefined],
  ['% house', 'HOUSE'],
])('searches "%s" for the player’s own word first', (text, first) => {
  expect(searchPictures(text, 10)[0]?.word).toBe(first);
});
