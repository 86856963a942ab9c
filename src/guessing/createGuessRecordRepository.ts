import type { Documents } from '../backend/Documents';
import { type GuessRecord, guessRecordToJson, readGuessRecord } from '../records/GuessRecord';
import { errorText, Result } from '../records/Result';
import type { GuessRecordRepository } from '../registry/contracts/GuessRecordRepository';

export function createGuessRecordRepository(documents: Documents, playerId: string): GuessRecordRepository {
  const pathOf = (drawingKey: string, guesserId: string) => [
    'drawings_v3',
    drawingKey,
    'guess_records',
    guesserId,
  ];
  const failed = (error: unknown) => Result.error(2, `Exception - ${errorText(error)}`);

  return {
    async saveGuessRecord(record) {
      try {
        await documents.set(pathOf(record.dkey, playerId), guessRecordToJson(record));
        return Result(true);
      } catch (error) {
        return failed(error);
      }
    },

    async fetchGuessRecord(drawingKey, guesserId) {
      try {
        const found = await documents.get(pathOf(drawingKey, guesserId));
        if (!found.data) return Result.error(1, 'does not exists');
        return Result<GuessRecord>(readGuessRecord(found.data), 'GuessRecord');
      } catch (error) {
        return failed(error);
      }
    },
  };
}
