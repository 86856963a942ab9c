import { difficultyLevels, inspirationAssetCostTypes } from './enumerations';
import {
  boolean,
  integer,
  listOf,
  nested,
  nullable,
  oneOf,
  type RecordOf,
  shape,
  text,
  texts,
  withDefault,
} from './shape';

/** A picture that players may place under their drawing and trace. */
export const inspirationAssetShape = shape({
  id: withDefault(text, ''),
  /** The word that the picture shows. */
  word: withDefault(text, ''),
  costType: withDefault(oneOf(inspirationAssetCostTypes), 'free'),
  /** Price in coins. */
  cost: withDefault(integer, 0),
  /** Name of the picture's file. */
  name: withDefault(text, ''),
  tags: withDefault(texts, []),
  difficulty: withDefault(oneOf(difficultyLevels), 'easy'),
  categoryId: withDefault(integer, -1),
});
export type InspirationAsset = RecordOf<typeof inspirationAssetShape>;

const inspirationSearchResultShape = shape({
  /** Pictures of the searched word itself. */
  assets: listOf(inspirationAssetShape),
  recommendedAssets: listOf(inspirationAssetShape),
});
export type InspirationSearchResultData = RecordOf<typeof inspirationSearchResultShape>;

export const inspirationSearchResponseShape = shape({
  success: boolean,
  data: nested(inspirationSearchResultShape),
  error: nullable(text),
});
