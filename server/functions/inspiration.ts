import { readBoolean, readInteger, readText } from '../../src/records/fields';
import { inspirationSearchResponseShape } from '../../src/records/InspirationAsset';
import { picturesForWord, searchPictures } from '../content/findInspiration';
import { argumentsOf } from './callData';
import type { Call, FunctionTopic } from './Functions';

const maxResults = 100;

function onSearchInspirationAsset(call: Call): string {
  const { word, limit, isForPlayer, onlyRecommended } = argumentsOf(call, (fields) => ({
    word: readText(fields, 'word'),
    limit: Math.min(Math.max(readInteger(fields, 'limit'), 1), maxResults),
    isForPlayer: readBoolean(fields, 'userSearch'),
    onlyRecommended: readBoolean(fields, 'searchOnlyRecommendations'),
  }));
  const { assets, recommendedAssets } = isForPlayer
    ? { assets: [], recommendedAssets: searchPictures(word, limit) }
    : picturesForWord(word, limit);
  const data = { assets: onlyRecommended ? [] : assets, recommendedAssets };
  return JSON.stringify(inspirationSearchResponseShape.write({ success: true, data, error: undefined }));
}

const offerInspiration = 'offer inspiration';

/** Pictures to trace. An operator can turn them off. */
export const inspiration: FunctionTopic = {
  callables: { onSearchInspirationAsset },
  jobs: [
    {
      name: offerInspiration,
      // Often, since a new project may not be ready yet to publish anything.
      everySeconds: 600,
      run: ({ publish }) => publish({ inspiration_enable: true }),
    },
  ],
};
