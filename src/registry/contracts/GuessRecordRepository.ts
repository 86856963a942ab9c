import type { GuessRecord } from '../../records/GuessRecord';
import type { Result } from '../../records/Result';
import { serviceKey } from '../Registry';

/** How drawings were guessed: one record per drawing and guesser. A turn in a game stores its own. */
export interface GuessRecordRepository {
  /** Error 1 when nobody has guessed yet, error 2 when the record can't be read. Fails offline. */
  fetchGuessRecord(drawingKey: string, guesserId: string): Promise<Result<GuessRecord>>;
}
export const GuessRecordRepository = serviceKey<GuessRecordRepository>('GuessRecordRepository');
