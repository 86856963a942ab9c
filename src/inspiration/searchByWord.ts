import {
  type InspirationSearchResultData,
  inspirationSearchResponseShape,
} from '../records/InspirationAsset';
import { AdService } from '../registry/contracts/AdService';
import { Backend } from '../registry/contracts/Backend';
import { service } from '../registry/services';
import { inTime } from '../state/waits';

interface SearchOptions {
  readonly limit?: number;
  readonly searchOnlyRecommendations?: boolean;
  readonly categoryId?: number;
  /** True if the player typed the word. */
  readonly userSearch?: boolean;
}

export interface InspirationSearchResult extends InspirationSearchResultData {
  /** True if the search failed. Then an empty result doesn't mean that there are no pictures. */
  readonly hasFailed?: boolean;
}

const nothing: InspirationSearchResult = { assets: [], recommendedAssets: [] };
/** Milliseconds. The backend itself needs only a few. */
const searchTimeout = 10_000;

/** Finds pictures to trace. Never throws: see `hasFailed`. */
export async function searchByWord(
  word: string,
  { limit = 50, searchOnlyRecommendations = false, categoryId = -1, userSearch = false }: SearchOptions = {},
): Promise<InspirationSearchResult> {
  if (word === '') return nothing;
  const request = { word, offset: 1, limit, keywords: [], searchOnlyRecommendations, categoryId, userSearch };
  try {
    const answer = await inTime(
      searchTimeout,
      service(Backend).functions.call('onSearchInspirationAsset', request),
    );
    if (answer === undefined) throw new Error('No answer in time');
    const { success, data } = inspirationSearchResponseShape.read(JSON.parse(String(answer)));
    return success ? withinReach(data) : { ...nothing, hasFailed: true };
  } catch (error) {
    console.warn('Pictures to trace could not be searched', error);
    return { ...nothing, hasFailed: true };
  }
}

/** Leaves out pictures that cost an ad where there are no ads. */
function withinReach({
  assets,
  recommendedAssets,
}: InspirationSearchResultData): InspirationSearchResultData {
  if (service(AdService).offersRewards) return { assets, recommendedAssets };
  const isInReach = ({ costType }: { costType: string }) => costType !== 'w2e';
  return { assets: assets.filter(isInReach), recommendedAssets: recommendedAssets.filter(isInReach) };
}
