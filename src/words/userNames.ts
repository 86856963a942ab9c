import { fetchGameFile } from '../data/fetchGameFile';
import { pickIndex, type Random } from '../random';
import { asFields, readTexts } from '../records/fields';
import { loadOnce } from '../state/loadOnce';

export interface NameLists {
  readonly adjectives: readonly string[];
  readonly nouns: readonly string[];
}

/** Returns a name such as "brave-otter42": a word of each list and a number with up to `width` digits. */
export function generateUserName(
  { adjectives, nouns }: NameLists,
  separator: string,
  width: number,
  random: Random = Math.random,
): string {
  const pick = (list: readonly string[]) => list[pickIndex(random, list.length)] ?? '';
  return `${pick(adjectives)}${separator}${pick(nouns)}${pickIndex(random, 10 ** width)}`;
}

const [address = ''] = Object.values(
  import.meta.glob<string>('../../assets/data/generated/names.json', {
    query: '?url',
    import: 'default',
    eager: true,
  }),
);

/** Loads the word lists on demand, since they are long and only new players need them. */
export const loadNameLists = loadOnce(async (): Promise<NameLists> => {
  const lists = asFields(await (await fetchGameFile(address)).json(), 'names');
  return { adjectives: readTexts(lists, 'adjectives'), nouns: readTexts(lists, 'nouns') };
});

export const randomUserName = async (width: number): Promise<string> =>
  generateUserName(await loadNameLists(), '-', width);
