import { BackendError } from '../../src/backend/BackendError';
import { isStoredMap } from '../../src/backend/shared/values';
import { checkText, refuse } from '../documents/checks';

/** A game that fails again and again says no more than this. */
const maxPerPlayer = 20;
const maxPlayers = 500;
const hour = 3_600_000;

/** Takes in what has gone wrong on phones: a little from each player in an hour, and a little from all of them. */
export class CrashLog {
  private readonly counts = new Map<string, number>();
  private begun = 0;

  constructor(
    private readonly write: (text: string) => void,
    private readonly clock: () => number,
  ) {}

  take(playerId: string, sent: unknown): void {
    if (!isStoredMap(sent)) refuse('Not a report');
    const text = checkText(sent.text, 'A report', 10_000);
    if (this.clock() - this.begun >= hour) {
      this.begun = this.clock();
      this.counts.clear();
    }
    const count = this.counts.get(playerId) ?? 0;
    if (count >= maxPerPlayer || (count === 0 && this.counts.size >= maxPlayers)) {
      throw new BackendError('resource-exhausted', 'Enough has been reported for now');
    }
    this.counts.set(playerId, count + 1);
    this.write(text);
  }
}
