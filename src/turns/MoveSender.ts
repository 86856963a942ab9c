import type { TurnOutcome } from '../data/games/TurnOutcome';
import { PlayerService } from '../registry/contracts/PlayerService';
import { hasService, service } from '../registry/services';
import { inNextFrame } from '../ui/motion/nextFrame';

/** Nobody waits longer without a sign. */
const longestWait = 15_000;

export type FailedOutcome = Exclude<TurnOutcome, 'stored'>;

interface MoveSenderOptions {
  /** Whose move it is. */
  readonly playerId: string;
  readonly send: () => Promise<TurnOutcome>;
  /** Runs once, whichever try got through; not for a player who has signed out meanwhile. */
  readonly onStored: () => void;
  readonly onFailed: (outcome: FailedOutcome) => void;
}

/**
 * Makes one move in a game. It may be tried again after a failure; one that was given up as too slow can still
 * get through, even when the player has left the screen.
 */
export class MoveSender {
  private attempts = 0;
  private isStored = false;

  constructor(private readonly options: MoveSenderOptions) {}

  async send(): Promise<void> {
    const attempt = ++this.attempts;
    const fail = (outcome: FailedOutcome) => {
      if (attempt === this.attempts && !this.isStored) this.options.onFailed(outcome);
    };
    const timer = setTimeout(() => fail('failed'), longestWait);
    const outcome = await this.options.send();
    clearTimeout(timer);
    if (outcome !== 'stored') return fail(outcome);
    if (this.isStored) return;
    this.isStored = true;
    // The game that has just moved on is still being shown; what follows gets a frame of its own.
    inNextFrame(() => {
      if (isSignedIn(this.options.playerId)) this.options.onStored();
    });
  }
}

const isSignedIn = (playerId: string): boolean =>
  hasService(PlayerService) && service(PlayerService).playerId === playerId;
