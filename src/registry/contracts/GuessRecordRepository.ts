import type { GuessRecord } from '../../records/GuessRecord';
import type { Result } from '../../records/Result';
import { serviceKey } from '../Registry';

/**
 * Reads how drawings were guessed: one record for each drawing and guesser. Turns in games store their records
 * themselves.
 */
export interface GuessRecordRepository {
  /**
   * Returns error 1 if the drawing hasn't been guessed yet, and error 2 if the record can't be read, as when offline.
   */
  fetchGuessRecord(drawingKey: string, guesserId: string): Promise<Result<GuessRecord>>;
}
export const GuessRecordRepository = serviceKey<GuessRecordRepository>('GuessRecordRepository');
