import type { PushMessage } from '../../src/backend/Backend';
import { BackendError } from '../../src/backend/BackendError';
import type { CollectionPath } from '../../src/backend/Documents';
import type { CollectionName, StoredOf } from '../../src/records/collections';
import type { Accounts } from '../accounts/Accounts';
import type { Change, OpenCommit } from '../documents/Commits';
import type { StoredDocument } from '../documents/DocumentSource';
import { collectionName } from '../documents/DocumentStore';
import type { EventLog } from '../events/EventLog';
import type { FileStore } from '../files/FileStore';

/** What every function works with. All that it writes becomes visible together, or not at all when it throws. */
export interface FunctionScope {
  readonly documents: OpenCommit;
  readonly accounts: Pick<Accounts, 'proofs' | 'playersOf' | 'copyOf' | 'forget'>;
  readonly files: Pick<FileStore, 'copyOf' | 'forget' | 'remove'>;
  readonly events: Pick<EventLog, 'copyOf' | 'forget'>;
  /** Sends a message to the player's phones once the writes are safe. */
  notify(playerId: string, message: PushMessage): void;
  /** Tells every phone a value of the remote configuration once the writes are safe. */
  publish(values: Readonly<Record<string, unknown>>): void;
  /** Takes the player off every line once the writes are safe. */
  dismiss(playerId: string): void;
}

export interface Call extends FunctionScope {
  /** The signed-in player who calls; never take this from `data`. */
  readonly playerId: string;
  readonly data: unknown;
}

/** What a reaction to changes of that collection works with. */
export type Reacting<Name extends CollectionName> = Change<StoredOf<Name>> & FunctionScope;

interface ReactionTo<Name extends CollectionName> {
  /** Collection without ids, e.g. `games_v1/chat`. */
  readonly on: Name;
  run(change: Reacting<Name>): void;
}
export type Reaction = { [Name in CollectionName]: ReactionTo<Name> }[CollectionName];

interface PlainJob {
  readonly name: string;
  readonly everySeconds: number;
  readonly each?: undefined;
  readonly due?: undefined;
  run(scope: FunctionScope): void;
}

/** Runs for each document of a collection. */
interface DocumentsJob {
  readonly name: string;
  readonly everySeconds: number;
  readonly each: CollectionPath;
  readonly due?: undefined;
  run(scope: FunctionScope, document: StoredDocument): void;
}

/** Runs for each thing that is due, in a transaction of its own: many run side by side, and none stops the others. */
export interface DueJob {
  readonly name: string;
  readonly everySeconds: number;
  readonly each?: undefined;
  /** Ids of what is due, at most some hundred of them. */
  due(scope: FunctionScope): readonly string[];
  /** Has to look whether it is still due: the same id may be run twice. */
  run(scope: FunctionScope, id: string): void;
}

export type Job = PlainJob | DocumentsJob | DueJob;

/** A page for browsers; whoever opens it is nobody yet, so it has to carry a proof of its own. */
export interface PageRequest extends FunctionScope {
  readonly method: 'GET' | 'POST';
  readonly query: URLSearchParams;
  /** What a form sent. */
  readonly form: URLSearchParams;
}

export interface PageResponse {
  readonly status?: number;
  readonly type?: string;
  readonly body: string;
  /** The rest of a long answer: what the same page is asked for as `after`. */
  readonly next?: string;
}

/** Functions of one topic; they stand in one file and are listed in `index.ts`. Functions never wait. */
export interface FunctionTopic {
  readonly callables?: Readonly<Record<string, (call: Call) => unknown>>;
  readonly reactions?: readonly Reaction[];
  readonly jobs?: readonly Job[];
  /** Pages under the backend's address, e.g. `/data/request`. */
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

  due(job: DueJob, documents: OpenCommit): readonly string[] {
    return job.due(this.scope(documents));
  }

  /** `ids` names a part of the documents that the job runs for, or what is due. */
  run(job: Job, documents: OpenCommit, ids?: readonly string[]): void {
    const scope = this.scope(documents);
    if (job.due) for (const id of ids ?? []) job.run(scope, id);
    else if (!job.each) job.run(scope);
    else for (const document of documents.query({ collection: job.each, ids })) job.run(scope, document);
  }

  private scope(documents: OpenCommit): FunctionScope {
    const { notify, publish, dismiss } = this.around;
    return {
      ...this.around,
      documents,
      notify: (playerId, message) => documents.after(() => notify(playerId, message)),
      publish: (values) => documents.after(() => publish(values)),
      dismiss: (playerId) => documents.after(() => dismiss(playerId)),
    };
  }
}
