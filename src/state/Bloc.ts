import { BehaviorSubject, distinctUntilChanged, type Observable } from 'rxjs';
import { Disposer } from './Disposer';

/**
 * A state holder: typed events go in, states come out.
 * `add` never waits and never throws. Handlers may run side by side, so after every `await`
 * a handler looks again at `state` and `closed`. After `close()` nothing emits.
 */
export abstract class Bloc<Event extends { type: string }, State> {
  protected readonly resources = new Disposer();
  private readonly states: BehaviorSubject<State>;

  /** The latest state first, then every change. */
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

  /** One handler per event kind, usually a `switch` over `event.type`. */
  protected abstract handle(event: Event): void | Promise<void>;

  protected emit(state: State): void {
    if (!this.closed) this.states.next(state);
  }

  /** A handler that fails must not stop the holder; holders that can tell the player override this. */
  protected onError(error: unknown, event: Event): void {
    console.error(`${this.constructor.name} failed on ${event.type}`, error);
  }
}
