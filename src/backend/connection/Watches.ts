import type { Release } from '../../state/Disposer';
import { BackendError } from '../BackendError';
import type { Changes, MembershipChange } from '../shared/protocol';
import type { ServerConnection } from './ServerConnection';

/** A watch of a document or a query. */
export interface Watch {
  /** Path of the document, or of the query's collection. */
  readonly place: string;
  readonly onError: (error: unknown) => void;
  /** Starts the watch on the server. `isAgain` is true after a reconnect: then much of the result is known already. */
  open(id: number, isAgain?: boolean): void;
  take?(change: MembershipChange): void;
  /** Notifies the subscriber if something has changed. */
  tell(): void;
  /** True once the server has sent the first state. */
  isKnown(): boolean;
  drop(): void;
}

interface OpenWatch {
  readonly watch: Watch;
  /** Number of server errors in a row. */
  failures: number;
  hasFailed: boolean;
}

/** Milliseconds until a watch that has failed or wasn't answered is started again. */
const firstRetryDelay = 5000;
const maxRetryDelay = 60_000;
/**
 * Errors that are retried a few times before the subscriber gets them. `resource-exhausted`: the backend has ended the
 * watch because too much happened at once, which may have been the fault of others.
 */
const retriedErrors: ReadonlySet<string> = new Set([
  'unavailable',
  'internal',
  'deadline-exceeded',
  'resource-exhausted',
]);
const maxFailures = 3;

export const parentOf = (path: string) => path.slice(0, path.lastIndexOf('/'));

/** All open watches. Notifies those that a change concerns, and starts those again that the server owes a state. */
export class Watches {
  private readonly open = new Map<number, OpenWatch>();
  /** Documents that have changed since the subscribers were last notified, and watches that were started or answered. */
  private readonly touched = new Set<string>();
  private readonly answered = new Set<number>();
  private isTelling = false;
  private count = 0;
  private reminder: ReturnType<typeof setTimeout> | undefined;
  private reminderTime = firstRetryDelay;

  constructor(private readonly connection: Pick<ServerConnection, 'request' | 'tell'>) {}

  add(watch: Watch): Release {
    const id = ++this.count;
    this.open.set(id, { watch, failures: 0, hasFailed: false });
    watch.open(id);
    this.remind();
    // Notifies the new subscriber at once if another watch has the document already.
    this.answered.add(id);
    this.tellSoon();
    return () => {
      if (this.drop(id)) this.connection.tell('unwatch', { watch: id });
    };
  }

  /** Starts all watches again, after a reconnect or when another player has signed in. */
  reopen(): void {
    for (const [id, { watch }] of this.open) watch.open(id, true);
  }

  take(id: number, change: MembershipChange): void {
    this.open.get(id)?.watch.take?.(change);
    this.answered.add(id);
  }

  /** The server has ended a watch. */
  refuse([id, { code, message, details }]: NonNullable<Changes['refused']>[number]): void {
    const refused = this.open.get(id);
    // The backend may be out of order for long. What the subscriber has already stays until then, as writes do.
    const isPatient = code === 'unavailable' && refused?.watch.isKnown();
    if (refused && retriedErrors.has(code) && (isPatient || refused.failures < maxFailures)) {
      refused.failures += 1;
      refused.hasFailed = true;
      this.remind();
      return;
    }
    this.drop(id);
    refused?.watch.onError(new BackendError(code, message, details));
  }

  readonly touch = (path: string): void => {
    this.touched.add(path);
  };

  /** Notifies all subscribers whom the changes since the last time concern, including those made by subscribers. */
  tell(): void {
    if (this.isTelling) return;
    this.isTelling = true;
    while (this.touched.size + this.answered.size > 0) {
      const places = new Set([...this.touched].flatMap((path) => [path, parentOf(path)]));
      const answered = new Set(this.answered);
      this.touched.clear();
      this.answered.clear();
      for (const [id, { watch }] of [...this.open]) {
        if ((answered.has(id) || places.has(watch.place)) && this.open.has(id)) tellOne(watch);
      }
    }
    this.isTelling = false;
  }

  /** Does the same once the present code has run, which may be about to change more. */
  tellSoon(): void {
    queueMicrotask(() => this.tell());
  }

  private remind(): void {
    this.reminder ??= setTimeout(() => {
      this.askAgain().then(
        (wasOwed) => {
          this.reminder = undefined;
          this.reminderTime = wasOwed ? Math.min(2 * this.reminderTime, maxRetryDelay) : firstRetryDelay;
          // Others may have failed in the meantime.
          if (wasOwed || [...this.open.values()].some(isOwed)) this.remind();
        },
        // The connection is closed, or has given up all requests because another player is signed in. That player's
        // watches remind again.
        () => {
          this.reminder = undefined;
        },
      );
    }, this.reminderTime);
  }

  /**
   * Starts unanswered watches again. Responses arrive in order, so whatever is still missing after a ping was lost.
   */
  private async askAgain(): Promise<boolean> {
    const watches = [...this.open];
    for (const [, open] of watches) if (!isOwed(open)) open.failures = 0;
    if (!watches.some(([, open]) => isOwed(open))) return false;
    await this.connection.request('ping', {});
    const owed = watches.filter(([id, open]) => this.open.has(id) && isOwed(open));
    for (const [id, open] of owed) {
      open.hasFailed = false;
      open.watch.open(id);
    }
    return owed.length > 0;
  }

  private drop(id: number): boolean {
    this.open.get(id)?.watch.drop();
    return this.open.delete(id);
  }
}

/** True if the server still has to send the watch's state. */
const isOwed = ({ watch, hasFailed }: OpenWatch): boolean => hasFailed || !watch.isKnown();

function tellOne(watch: Watch): void {
  try {
    watch.tell();
  } catch (error) {
    console.error(`A watch of ${watch.place} failed`, error);
  }
}
