import { difficultyLevels, inspirationAssetCostTypes } from './enumerations';
import {
  integer,
  listOf,
  maybe,
  oneOf,
  orElse,
  part,
  type RecordOf,
  shape,
  text,
  texts,
  truth,
} from './shape';

/** A picture that players may place under their drawing and trace. */
export const inspirationAssetShape = shape({
  id: orElse(text, ''),
  /** What it shows. */
  word: orElse(text, ''),
  costType: orElse(oneOf(inspirationAssetCostTypes), 'free'),
  /** Coins. */
  cost: orElse(integer, 0),
  /** The picture's own name. */
  name: orElse(text, ''),
  tags: orElse(texts, []),
  difficulty: orElse(oneOf(difficultyLevels), 'easy'),
  categoryId: orElse(integer, -1),
});
export type InspirationAsset = RecordOf<typeof inspirationAssetShape>;

export const inspirationSearchResultShape = shape({
  /** Of the word itself. */
  assets: listOf(inspirationAssetShape),
  recommendedAssets: listOf(inspirationAssetShape),
});
export type InspirationSearchResultData = RecordOf<typeof inspirationSearchResultShape>;

export const inspirationSearchResponseShape = shape({
  success: truth,
  data: part(inspirationSearchResultShape),
  error: maybe(text),
});
