import { Subject } from 'rxjs';
import { Bloc } from '../state/Bloc';
import { beginMotion, nextFrame, nextPaint } from '../state/waits';
import { Delivery, type FailedOutcome } from './Delivery';
import type { RoundDelegate, RoundResult } from './RoundDelegate';

export type RoundEvent =
  /** Sends the result again after a failure. */
  | { readonly type: 'SaveAgainEvent' }
  /** Leaves the result screen. */
  | { readonly type: 'ContinueEvent' };

export type RoundEndState =
  | { readonly type: 'saving' }
  | { readonly type: 'saveFailed'; readonly outcome: FailedOutcome }
  /** The next screen takes a while to load. */
  | { readonly type: 'loading' };

/** Base of all rounds: stores the result, lets the delegate pay for it, and opens the next screen. */
export abstract class Round<
  Event extends { readonly type: string },
  State,
  Played,
  Result extends RoundResult,
> extends Bloc<Event | RoundEvent, State | RoundEndState | Result> {
  /** Every action of the player, for tutorials and the idle timer. */
  readonly events = new Subject<Event>();
  /** Resolves when the celebration of the letters is over. Until then no "Saving" message shows. */
  protected praise = Promise.resolve();
  /** The round is stored. Later actions of the player are ignored. */
  protected isStored = false;
  private readonly delivery: Delivery<Played> | undefined;
  private played: Played | undefined;
  private isSaving = false;
  private isLeaving = false;

  constructor(
    protected readonly delegate: RoundDelegate<Played, Result>,
    initial: State,
  ) {
    super(initial);
    this.resources.add(() => this.events.complete());
    if (!delegate.store) return;
    const delivery = new Delivery<Played>({
      store: (played, signal) => delegate.store!(played, signal),
      backup: delegate.backup,
      onStored: () => void this.settle().catch((error) => reportError(error)),
      onFailed: (outcome) => {
        this.isSaving = false;
        this.emit({ type: 'saveFailed', outcome });
      },
    });
    this.delivery = delivery;
    this.resources.add(() => delivery.close());
  }

  protected handle(event: Event | RoundEvent): void | Promise<void> {
    if (event.type === 'SaveAgainEvent') return this.save();
    if (event.type === 'ContinueEvent') return this.goOn();
    this.events.next(event as Event);
    return this.take(event as Event);
  }

  protected abstract take(event: Event): void | Promise<void>;

  /** Stores the result of the finished round. */
  protected end(played: Played): Promise<void> {
    this.played = played;
    return this.save();
  }

  protected takeBack(): void {
    this.isSaving = false;
    this.delivery?.takeBack();
  }

  private async save(): Promise<void> {
    if (!this.delivery) return this.settle();
    if (this.played === undefined || this.isStored) return;
    this.isSaving = true;
    void this.delivery.send(this.played);
    await this.praise;
    if (this.isSaving) this.emit({ type: 'saving' });
  }

  private async settle(): Promise<void> {
    this.isSaving = false;
    this.isStored = true;
    const result = await this.delegate.settle(this.played!);
    await this.praise;
    const endMotion = beginMotion();
    // Paying for the round has filled a frame already.
    await nextPaint();
    await nextFrame();
    this.emit(result);
    // By then the result screen's own animation has started.
    void nextPaint().then(endMotion);
  }

  private goOn(): void | Promise<void> {
    if (this.isLeaving) return;
    this.isLeaving = true;
    return this.delegate.goOn?.({
      isWanted: () => !this.closed,
      showLoading: () => this.emit({ type: 'loading' }),
    });
  }
}
