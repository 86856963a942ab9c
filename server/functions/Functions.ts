import type { PushMessage } from '../../src/backend/Backend';
import { BackendError } from '../../src/backend/BackendError';
import type { CollectionName, StoredOf } from '../../src/records/collections';
import type { Accounts } from '../accounts/Accounts';
import type { Change, OpenCommit } from '../documents/Commits';
import { collectionName } from '../documents/DocumentStore';
import type { EventLog } from '../events/EventLog';
import type { FileStore } from '../files/FileStore';

/**
 * Passed to all functions. Their writes are stored together when the function returns, or not at all if it throws.
 */
export interface FunctionScope {
  readonly documents: OpenCommit;
  readonly accounts: Pick<Accounts, 'proofs' | 'playersOf' | 'copyOf' | 'forget'>;
  readonly files: Pick<FileStore, 'copyOf' | 'forget' | 'remove'>;
  readonly events: Pick<EventLog, 'copyOf' | 'forget'>;
  /** Sends a message to the player's phones after the writes are stored. */
  notify(playerId: string, message: PushMessage): void;
  /** Sets values of the remote configuration after the writes are stored. */
  publish(values: Readonly<Record<string, unknown>>): void;
  /** Signs the player out on all connections after the writes are stored. */
  dismiss(playerId: string): void;
  /** Runs more work after the writes are stored, in a transaction of its own. */
  afterwards(work: (scope: FunctionScope) => void): void;
}

export interface Call extends FunctionScope {
  /** The signed-in player who calls. Never take this from `data`, which may be forged. */
  readonly playerId: string;
  readonly data: unknown;
}

/** Passed to reactions: a changed document of this collection, and the scope. */
export type Reacting<Name extends CollectionName> = Change<StoredOf<Name>> & FunctionScope;

interface ReactionTo<Name extends CollectionName> {
  /** Collection without ids, e.g. `games_v1/chat`. */
  readonly on: Name;
  run(change: Reacting<Name>): void;
}
export type Reaction = { [Name in CollectionName]: ReactionTo<Name> }[CollectionName];

/** A small job, which also runs when the backend starts. */
interface PlainJob {
  readonly name: string;
  readonly everySeconds: number;
  readonly due?: undefined;
  run(scope: FunctionScope): void;
}

/**
 * A job that runs for each due item in a transaction of its own, again and again until nothing is due. So it catches
 * up however much there is, and one failure doesn't stop the rest.
 */
export interface DueJob {
  readonly name: string;
  readonly everySeconds: number;
  /** Returns the ids of due items, at most a few hundred besides those that have just failed. */
  due(scope: FunctionScope, failed: ReadonlySet<string>): readonly string[];
  /** Must check whether the item is still due, since it may be run twice. */
  run(scope: FunctionScope, id: string): void;
}

export type Job = PlainJob | DueJob;

/** A request for a page. Browsers aren't signed in here, so the request has to carry a token of its own. */
export interface PageRequest extends FunctionScope {
  readonly method: 'GET' | 'POST';
  readonly query: URLSearchParams;
  /** Fields of a submitted form. */
  readonly form: URLSearchParams;
}

export interface PageResponse {
  readonly status?: number;
  readonly type?: string;
  readonly body: string;
  /** Set if the response continues: request the same page again with this as `after`. */
  readonly next?: string;
}

/**
 * The functions of one topic. Each topic has a file of its own and is listed in `index.ts`. Functions must be
 * synchronous.
 */
export interface FunctionTopic {
  readonly callables?: Readonly<Record<string, (call: Call) => unknown>>;
  readonly reactions?: readonly Reaction[];
  readonly jobs?: readonly Job[];
  /** Pages by their path below the backend's URL, e.g. `/data/request`. */
  readonly pages?: Readonly<Record<string, (request: PageRequest) => PageResponse>>;
}

export class Functions {
  private readonly callables: ReadonlyMap<string, (call: Call) => unknown>;
  private readonly reactions: readonly Reaction[];
  readonly jobs: readonly Job[];
  private readonly pages: ReadonlyMap<string, (request: PageRequest) => PageResponse>;

  constructor(
    topics: readonly FunctionTopic[],
    private readonly around: Omit<FunctionScope, 'documents'>,
  ) {
    this.callables = new Map(topics.flatMap((topic) => Object.entries(topic.callables ?? {})));
    this.reactions = topics.flatMap((topic) => topic.reactions ?? []);
    this.pages = new Map(topics.flatMap((topic) => Object.entries(topic.pages ?? {})));
    this.jobs = topics.flatMap((topic) => topic.jobs ?? []);
  }

  call(name: string, playerId: string, data: unknown, documents: OpenCommit): unknown {
    const callable = this.callables.get(name);
    if (!callable) throw new BackendError('not-found', `No function ${name}`);
    const answer = callable({ ...this.scope(documents), playerId, data });
    if (answer instanceof Promise) throw new Error(`The function ${name} waits, so its writes would be lost`);
    return answer;
  }

  hasPage(path: string): boolean {
    return this.pages.has(path);
  }

  page(path: string, request: Omit<PageRequest, keyof FunctionScope>, documents: OpenCommit): PageResponse {
    const page = this.pages.get(path);
    if (!page) throw new BackendError('not-found', 'Nothing here');
    return page({ ...this.scope(documents), ...request });
  }

  react(change: Change, documents: OpenCommit): void {
    const name = collectionName(change.path);
    for (const reaction of this.reactions) {
      if (reaction.on === name) reaction.run({ ...this.scope(documents), ...change });
    }
  }

  scope(documents: OpenCommit): FunctionScope {
    const { notify, publish, dismiss, afterwards } = this.around;
    return {
      ...this.around,
      documents,
      notify: (playerId, message) => documents.after(() => notify(playerId, message)),
      publish: (values) => documents.after(() => publish(values)),
      dismiss: (playerId) => documents.after(() => dismiss(playerId)),
      afterwards: (work) => documents.after(() => afterwards(work)),
    };
  }
}
