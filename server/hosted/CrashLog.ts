import { BackendError } from '../../src/backend/BackendError';
import { isStoredMap } from '../../src/backend/shared/values';
import { hour } from '../../src/state/durations';
import { checkText, refuse } from '../documents/checks';

/** Reports accepted from one player per hour, and number of players per hour. */
const maxPerPlayer = 20;
const maxPlayers = 500;

/**
 * Logs errors that phones report. Limited per player and in total, since a game that fails in a loop would flood the
 * log.
 */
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
