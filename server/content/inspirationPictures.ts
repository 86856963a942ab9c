import pictures from '../../assets/data/inspiration_pictures.json' with { type: 'json' };
import { type InspirationAsset, inspirationAssetShape } from '../../src/records/InspirationAsset';

/** A word with related words. Many also have a picture to trace. */
export interface KnownWord {
  readonly word: string;
  readonly tags: readonly string[];
  readonly asset?: InspirationAsset;
}

export const knownWords: readonly KnownWord[] = pictures.map((entry) => {
  const { word, tags } = entry;
  const name = word.toLowerCase();
  const isDrawn = 'difficulty' in entry;
  return { word, tags, ...(isDrawn && { asset: inspirationAssetShape.read({ ...entry, id: name, name }) }) };
});
