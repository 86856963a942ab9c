import { isMoveSaved, type TurnOutcome } from '../data/games/TurnOutcome';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { hasService, service } from '../registry/services';
import { nextPaint } from '../state/waits';
import type { RoundBackup } from './RoundDelegate';

/** Milliseconds until the player is told that sending has failed, and may try again. */
const deliveryTimeout = 15_000;

export type FailedOutcome = Exclude<TurnOutcome, 'stored'>;

interface DeliveryOptions<Played> {
  readonly store: (played: Played, signal: AbortSignal) => Promise<TurnOutcome>;
  readonly backup?: RoundBackup<Played>;
  /** Runs once, whichever attempt succeeded. Doesn't run after the player has signed out. */
  readonly onStored: () => void;
  readonly onFailed: (outcome: FailedOutcome) => void;
}

/**
 * Sends what was played in one round. After a timeout the player may try again, while the first request is still
 * running: it counts if it succeeds after all, even when the screen is closed, unless the player takes it back.
 */
export class Delivery<Played> {
  private readonly playerId = service(OwnPlayer).playerId;
  private attempts = 0;
  private running = 0;
  private isStored = false;
  /** True from the moment when the move is stored until it is paid for. */
  private isSettling = false;
  private isClosed = false;
  private recall = new AbortController();

  constructor(private readonly options: DeliveryOptions<Played>) {}

  async send(played: Played): Promise<void> {
    const { store, backup, onStored, onFailed } = this.options;
    const attempt = ++this.attempts;
    const fail = (outcome: FailedOutcome) => {
      if (attempt === this.attempts && !this.isStored) onFailed(outcome);
    };
    backup?.save(played);
    const timer = setTimeout(() => fail('failed'), deliveryTimeout);
    this.running += 1;
    const { signal } = this.recall;
    const outcome = await store(played, signal);
    if (!signal.aborted) this.running -= 1;
    clearTimeout(timer);
    if (outcome !== 'stored') {
      // Nobody would tell a player who has left. The background may still find a place for the move: a first drawing
      // gets a game of its own if the opponent has started one, too.
      if (!isMoveSaved(outcome) && !this.isClosed) backup?.remove();
      fail(outcome);
      return this.letGo();
    }
    if (this.isStored) return this.letGo();
    this.isStored = true;
    this.isSettling = true;
    // The next screen is still being painted. Paying in the same frame would make it stutter.
    void nextPaint().then(() => {
      this.isSettling = false;
      if (hasService(OwnPlayer) && service(OwnPlayer).playerId === this.playerId) {
        backup?.remove();
        onStored();
      }
      this.letGo();
    });
  }

  /** Aborts all attempts and deletes the saved copy, so that nothing is sent later. */
  takeBack(): void {
    this.attempts += 1;
    this.running = 0;
    this.recall.abort();
    this.recall = new AbortController();
    this.options.backup?.remove();
  }

  close(): void {
    this.isClosed = true;
    this.letGo();
  }

  private letGo(): void {
    if (this.isClosed && this.running === 0 && !this.isSettling) this.options.backup?.sendInBackground();
  }
}
