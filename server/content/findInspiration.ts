import type { InspirationAsset, InspirationSearchResultData } from '../../src/records/InspirationAsset';
import { type KnownWord, knownWords } from './inspirationPictures';

const maxTextLength = 80;
const maxTerms = 8;
/** Number of words at which a shared tag counts half, since a common tag says little about each of them. */
const rareTag = 12;
const closeEnough = 1;

const pictures = knownWords.filter((entry): entry is Required<KnownWord> => entry.asset !== undefined);
const byWord = new Map(knownWords.map((entry) => [entry.word, entry]));
const tagUses = new Map<string, number>();
for (const { tags } of pictures) for (const tag of tags) tagUses.set(tag, (tagUses.get(tag) ?? 0) + 1);

/** Makes a search for "cats" find "cat". */
const singular = (term: string) => (term.length > 3 && /[^s]s$/.test(term) ? term.slice(0, -1) : term);

const termsOf = (text: string): string[] =>
  [
    ...new Set(
      text
        .slice(0, maxTextLength)
        .toLowerCase()
        .split(/[^\p{L}\p{N}]+/u),
    ),
  ]
    .filter((term) => term !== '')
    .slice(0, maxTerms);

/** Returns the pictures for a word that is being drawn, and related ones. The best picture of the word is free. */
export function picturesForWord(text: string, limit: number): InspirationSearchResultData {
  const word = text.trim().toUpperCase();
  const known = byWord.get(word);
  const related = relatedTo(word, known?.tags ?? []);
  const isClose = ({ worth }: Found) => worth >= closeEnough;
  const shown = known?.asset ? [known.asset] : related.filter(isClose).slice(0, 4).map(assetOf);
  const [best, ...others] = shown;
  return {
    assets: best ? [{ ...best, costType: 'free' as const, cost: 0 }, ...others] : [],
    recommendedAssets: related
      .map(assetOf)
      .filter((asset) => !shown.includes(asset))
      .slice(0, limit),
  };
}

function relatedTo(word: string, tags: readonly string[]): Found[] {
  const name = word.toLowerCase();
  return ranked((entry) => {
    if (entry.word === word) return 0;
    const isNamed = tags.includes(entry.word.toLowerCase()) || entry.tags.includes(name);
    const shared = entry.tags.filter((tag) => tags.includes(tag));
    return shared.reduce((sum, tag) => sum + rareTag / (rareTag + tagUses.get(tag)!), isNamed ? 2 : 0);
  });
}

/**
 * Searches pictures by the player's words. The last word is the one being drawn; it only decides between pictures
 * that match equally well.
 */
export function searchPictures(text: string, limit: number): InspirationAsset[] {
  const terms = termsOf(text);
  const drawn = terms.length > 1 ? terms.pop() : undefined;
  const fits = (entry: KnownWord, term: string) => {
    const name = entry.word.toLowerCase();
    if (name === term || name === singular(term)) return 10;
    if (entry.tags.some((tag) => tag === term || singular(tag) === singular(term))) return 5;
    if (term.length < 2) return 0;
    if (name.startsWith(term)) return 3;
    return entry.tags.some((tag) => tag.startsWith(term)) ? 1 : 0;
  };
  return ranked((entry) => {
    const found = terms.reduce((sum, term) => sum + fits(entry, term), 0);
    return found > 0 && drawn ? found + fits(entry, drawn) / 100 : found;
  })
    .slice(0, limit)
    .map(assetOf);
}

interface Found {
  readonly asset: InspirationAsset;
  readonly worth: number;
}
const assetOf = ({ asset }: Found) => asset;

function ranked(worthOf: (entry: KnownWord) => number): Found[] {
  return pictures
    .map((entry) => ({ asset: entry.asset, worth: worthOf(entry) }))
    .filter(({ worth }) => worth > 0)
    .sort((a, b) => b.worth - a.worth);
}
