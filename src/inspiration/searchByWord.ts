import {
  type InspirationSearchResultData,
  inspirationSearchResponseShape,
} from '../records/InspirationAsset';
import { AdService } from '../registry/contracts/AdService';
import { Backend } from '../registry/contracts/Backend';
import { service } from '../registry/services';
import { delayMilliseconds } from '../state/waits';

interface SearchOptions {
  readonly limit?: number;
  readonly searchOnlyRecommendations?: boolean;
  readonly categoryId?: number;
  /** The player typed it. */
  readonly userSearch?: boolean;
}

export interface InspirationSearchResult extends InspirationSearchResultData {
  /** Nobody could be asked, which says nothing about what there is. */
  readonly hasFailed?: boolean;
}

const nothing: InspirationSearchResult = { assets: [], recommendedAssets: [] };
/** Milliseconds; the backend itself answers within a few. */
const searchTimeout = 10_000;

/** Finds pictures to trace. Never fails. */
export async function searchByWord(
  word: string,
  { limit = 50, searchOnlyRecommendations = false, categoryId = -1, userSearch = false }: SearchOptions = {},
): Promise<InspirationSearchResult> {
  if (word === '') return nothing;
  const request = { word, offset: 1, limit, keywords: [], searchOnlyRecommendations, categoryId, userSearch };
  try {
    const answer = await Promise.race([
      service(Backend).functions.call('onSearchInspirationAsset', request),
      delayMilliseconds(searchTimeout).then(() => Promise.reject(new Error('No answer in time'))),
    ]);
    const { success, data } = inspirationSearchResponseShape.read(JSON.parse(String(answer)));
    return success ? withinReach(data) : { ...nothing, hasFailed: true };
  } catch (error) {
    console.warn('Pictures to trace could not be searched', error);
    return { ...nothing, hasFailed: true };
  }
}

/** What costs an ad is no offer where there are none. */
function withinReach({
  assets,
  recommendedAssets,
}: InspirationSearchResultData): InspirationSearchResultData {
  if (service(AdService).offersRewards) return { assets, recommendedAssets };
  const isInReach = ({ costType }: { costType: string }) => costType !== 'w2e';
  return { assets: assets.filter(isInReach), recommendedAssets: recommendedAssets.filter(isInReach) };
}
