import type { GameModel } from '../data/games/GameModel';
import type { TurnOutcome } from '../data/games/TurnOutcome';
import { Bloc } from '../state/Bloc';
import { delayMilliseconds } from '../ui/delay';
import type { KeptMove } from './keptMoves';
import { type FailedOutcome, MoveSender } from './MoveSender';
import { openNextTurn } from './openNextTurn';

export type TurnEndState =
  | { readonly type: 'saving' }
  | { readonly type: 'saveFailed'; readonly outcome: FailedOutcome }
  /** The next turn takes a while to load. */
  | { readonly type: 'loading' };

/** A quicker answer needs no words. */
const quietSave = 300;

/** A turn around one guess, made or watched: how it is stored in the end, and what leads on from there. */
export abstract class TurnBloc<Event extends { type: string }, State> extends Bloc<
  Event,
  State | TurnEndState
> {
  /** Ends when every letter has been praised. Until then nobody is told to wait. */
  protected praise = Promise.resolve();
  private readonly sender: MoveSender;
  private isSaving = false;
  private isLeaving = false;

  constructor(
    readonly game: GameModel,
    initial: State,
  ) {
    super(initial);
    this.sender = new MoveSender({
      playerId: game.playerId,
      send: () => this.store(),
      move: () => this.move(),
      onStored: () => {
        this.isSaving = false;
        this.settle().catch(reportError);
      },
      onFailed: (outcome) => {
        this.isSaving = false;
        this.emit({ type: 'saveFailed', outcome });
      },
    });
    this.resources.add(() => this.sender.close());
  }

  /** After `failed` it is asked again. */
  protected abstract store(): Promise<TurnOutcome>;
  protected abstract move(): KeptMove;
  /** What a stored turn earns and shows. */
  protected abstract settle(): Promise<void>;

  protected async save(): Promise<void> {
    this.isSaving = true;
    void this.sender.send();
    await Promise.all([this.praise, delayMilliseconds(quietSave)]);
    if (this.isSaving) this.emit({ type: 'saving' });
  }

  protected goOn(): void | Promise<void> {
    if (this.isLeaving) return;
    this.isLeaving = true;
    return openNextTurn(
      this.game,
      () => !this.closed,
      () => this.emit({ type: 'loading' }),
    );
  }
}
