import { isNetworkFailure } from '../backend/BackendError';
import type { Documents } from '../backend/Documents';
import { openCollection } from '../data/openCollection';
import type { GuessRecord } from '../records/GuessRecord';
import { errorText, Result } from '../records/Result';
import type { GuessRecordRepository } from '../registry/contracts/GuessRecordRepository';

export function createGuessRecordRepository(documents: Documents): GuessRecordRepository {
  return {
    async fetchGuessRecord(drawingKey, guesserId) {
      try {
        const records = openCollection(documents, 'drawings_v3/guess_records', drawingKey);
        const found = await records.get(guesserId);
        return found ? Result<GuessRecord>(found, 'GuessRecord') : Result.error(1, 'does not exists');
      } catch (error) {
        // The backend can't be reached, but the record exists. Treating it as missing would cost the artist the
        // reward.
        if (isNetworkFailure(error)) throw error;
        return Result.error(2, `Exception - ${errorText(error)}`);
      }
    },
  };
}
