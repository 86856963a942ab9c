import type { Documents } from '../backend/Documents';
import { guessRecordPath } from '../data/games/guessRecordPath';
import { type GuessRecord, readGuessRecord } from '../records/GuessRecord';
import { errorText, Result } from '../records/Result';
import type { GuessRecordRepository } from '../registry/contracts/GuessRecordRepository';

export function createGuessRecordRepository(documents: Documents): GuessRecordRepository {
  return {
    async fetchGuessRecord(drawingKey, guesserId) {
      try {
        const found = await documents.get(guessRecordPath(drawingKey, guesserId));
        if (!found.data) return Result.error(1, 'does not exists');
        return Result<GuessRecord>(readGuessRecord(found.data), 'GuessRecord');
      } catch (error) {
        return Result.error(2, `Exception - ${errorText(error)}`);
      }
    },
  };
}
