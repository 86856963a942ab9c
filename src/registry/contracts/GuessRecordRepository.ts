import type { GuessRecord } from '../../records/GuessRecord';
import type { Result } from '../../records/Result';
import { serviceKey } from '../Registry';

/** How drawings were guessed: one record per drawing and guesser. */
export interface GuessRecordRepository {
  /** Stores the signed-in player's own guess; a second one replaces the first. */
  saveGuessRecord(record: GuessRecord): Promise<Result<boolean>>;
  /** Error 1 when nobody has guessed yet, error 2 when the record can't be read. */
  fetchGuessRecord(drawingKey: string, guesserId: string): Promise<Result<GuessRecord>>;
}
export const GuessRecordRepository = serviceKey<GuessRecordRepository>('GuessRecordRepository');
