import { BehaviorSubject, distinctUntilChanged, type Observable } from 'rxjs';
import { Disposer } from './Disposer';

/**
 * Holds the state of a screen or feature: events go in through `add`, states come out of `changes`. `add` never waits
 * and never throws. Handlers may run at the same time, so after every `await` a handler checks `state` and `closed`
 * again. After `close()` nothing is emitted.
 */
export abstract class Bloc<Event extends { type: string }, State> {
  protected readonly resources = new Disposer();
  private readonly states: BehaviorSubject<State>;

  /** Emits the current state, then every change. */
  readonly changes: Observable<State>;

  constructor(initial: State) {
    this.states = new BehaviorSubject(initial);
    this.changes = this.states.pipe(distinctUntilChanged());
  }

  get state(): State {
    return this.states.value;
  }

  get closed(): boolean {
    return this.resources.disposed;
  }

  add(event: Event): void {
    if (this.closed) return;
    try {
      const running = this.handle(event);
      if (running) running.catch((error) => this.onError(error, event));
    } catch (error) {
      this.onError(error, event);
    }
  }

  close(): void {
    if (this.closed) return;
    this.resources.dispose();
    this.states.complete();
  }

  /** Handles all kinds of events, usually with a `switch` over `event.type`. */
  protected abstract handle(event: Event): void | Promise<void>;

  protected emit(state: State): void {
    if (!this.closed) this.states.next(state);
  }

  /** Called when a handler fails, which doesn't affect later events. Override it to tell the player. */
  protected onError(error: unknown, event: Event): void {
    console.error(`${this.constructor.name} failed on ${event.type}`, error);
  }
}
