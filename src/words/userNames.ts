import { pickIndex, type Random } from '../random';
import { asFields, readTexts } from '../records/fields';

export interface NameLists {
  readonly adjectives: readonly string[];
  readonly nouns: readonly string[];
}

/** Such as "brave-otter42": a word of each list and a number of up to `width` digits. */
export function generateUserName(
  { adjectives, nouns }: NameLists,
  separator: string,
  width: number,
  random: Random = Math.random,
): string {
  const pick = (list: readonly string[]) => list[pickIndex(random, list.length)] ?? '';
  return `${pick(adjectives)}${separator}${pick(nouns)}${pickIndex(random, 10 ** width)}`;
}

const files = import.meta.glob<unknown>('../../assets/data/names.json', { import: 'default' });

/** The lists are long and only new players need them, so they are fetched when asked for. */
export async function randomUserName(width: number): Promise<string> {
  const [load] = Object.values(files);
  const lists = asFields(await load?.(), 'names');
  return generateUserName(
    { adjectives: readTexts(lists, 'adjectives'), nouns: readTexts(lists, 'nouns') },
    '-',
    width,
  );
}
