import { isMoveKept, type TurnOutcome } from '../data/games/TurnOutcome';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { hasService, service } from '../registry/services';
import type { Release } from '../state/Disposer';
import { inFrameAfter } from '../ui/motion/nextFrame';
import { finishMoves } from './finishMoves';
import { forgetMove, holdMove, type KeptMove, keepMove, keptMove, moveKey } from './keptMoves';

/** Nobody waits longer without a sign. */
const longestWait = 15_000;
const aFrame = 20;

export type FailedOutcome = Exclude<TurnOutcome, 'stored'>;

interface MoveSenderOptions {
  /** Whose move it is. */
  readonly playerId: string;
  readonly send: () => Promise<TurnOutcome>;
  /** The move for another run of the game, should this one end before it is stored and settled. */
  readonly move: () => KeptMove;
  /** Runs once, whichever try got through; not for a player who has signed out meanwhile. */
  readonly onStored: () => void;
  readonly onFailed: (outcome: FailedOutcome) => void;
}

/**
 * Makes one move in a game. It may be tried again after a failure; one that was given up as too slow can still
 * get through, even when the player has left the screen or closed the game.
 */
export class MoveSender {
  private attempts = 0;
  private running = 0;
  private isStored = false;
  private isClosed = false;
  private key = '';
  private hold: Promise<Release | undefined> | undefined;

  constructor(private readonly options: MoveSenderOptions) {}

  async send(): Promise<void> {
    const attempt = ++this.attempts;
    const fail = (outcome: FailedOutcome) => {
      if (attempt === this.attempts && !this.isStored) this.options.onFailed(outcome);
    };
    this.keep();
    const timer = setTimeout(() => fail('failed'), longestWait);
    this.running += 1;
    const outcome = await this.options.send();
    this.running -= 1;
    clearTimeout(timer);
    if (outcome !== 'stored') {
      if (!isMoveKept(outcome)) this.takeBack();
      fail(outcome);
      return this.letGo();
    }
    if (this.isStored) return;
    this.isStored = true;
    // The game that has just moved on is still being shown; what follows gets a frame of its own.
    inFrameAfter(aFrame, () => {
      if (isSignedIn(this.options.playerId)) {
        this.takeBack();
        this.options.onStored();
      }
      this.letGo();
    });
  }

  /** The move is not to be made without the player any more. */
  takeBack(): void {
    forgetMove(this.key);
  }

  close(): void {
    this.isClosed = true;
    this.letGo();
  }

  private keep(): void {
    const move = this.options.move();
    this.key = moveKey(this.options.playerId, move);
    keepMove(this.key, move);
    this.hold ??= holdMove(this.key);
  }

  /** What did not get through before the player left is finished without them. */
  private letGo(): void {
    if (!this.isClosed || this.running > 0 || !this.hold) return;
    void this.hold.then((release) => {
      release?.();
      if (keptMove(this.key) && isSignedIn(this.options.playerId)) void finishMoves().catch(console.error);
    });
    this.hold = undefined;
  }
}

const isSignedIn = (playerId: string): boolean =>
  hasService(OwnPlayer) && service(OwnPlayer).playerId === playerId;
