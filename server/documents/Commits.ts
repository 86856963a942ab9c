import { BackendError } from '../../src/backend/BackendError';
import type {
  AnyFields,
  CollectionPath,
  DocumentPath,
  Query,
  StoredMap,
  WriteMap,
} from '../../src/backend/Documents';
import { type FieldChanges, fieldChanges } from '../../src/backend/FieldChanges';
import type { KnownFields, NewDocument } from '../../src/backend/FieldPath';
import { type ErrorText, randomId } from '../../src/backend/shared/protocol';
import { fromText, toText } from '../../src/backend/shared/values';
import { applyWrite, type Write } from '../../src/backend/shared/writes';
import { Timestamp } from '../../src/backend/Timestamp';
import { logFailure } from '../storageTrouble';
import type { DocumentSource, StoredDocument } from './DocumentSource';
import type { DocumentStore } from './DocumentStore';

/** A document's change by one commit. */
export interface Change<Stored = AnyFields> {
  readonly path: DocumentPath<Stored>;
  readonly before: KnownFields<Stored> | undefined;
  readonly after: KnownFields<Stored> | undefined;
  readonly version: number;
}

type Correction = (before: StoredMap | undefined, after: StoredMap) => StoredMap;

/** An open transaction for the backend's functions, without access rules. */
export class OpenCommit {
  private readonly changed = new Map<string, Change>();
  private fresh = new Map<string, Change>();
  private readonly afterwards: Array<() => void> = [];

  constructor(
    readonly store: DocumentSource,
    readonly version: number,
    readonly now: Timestamp,
  ) {}

  newId(): string {
    return randomId();
  }

  get<Stored = AnyFields>(path: DocumentPath<Stored>): KnownFields<Stored> | undefined {
    return this.store.get(path)?.data as KnownFields<Stored> | undefined;
  }

  query<Stored = AnyFields>(query: Query<Stored>): StoredDocument<Stored>[] {
    return this.store.query(query);
  }

  peek<Stored = AnyFields>(query: Query<Stored>): StoredDocument<Stored>[] {
    return this.store.peek(query);
  }

  ownedBy(playerId: string, most?: number, after?: DocumentPath): StoredDocument[] {
    return this.store.ownedBy(playerId, most, after);
  }

  below(path: DocumentPath, most?: number): StoredDocument[] {
    return this.store.below(path, most);
  }

  set<Stored = AnyFields>(path: DocumentPath<Stored>, data: NewDocument<NoInfer<Stored>>): void {
    this.write({ kind: 'set', path, data: data as WriteMap });
  }

  update<Stored = AnyFields>(path: DocumentPath<Stored>, changes: FieldChanges<NoInfer<Stored>>): void {
    this.write({ kind: 'update', path, changes: fieldChanges(changes) });
  }

  add<Stored = AnyFields>(collection: CollectionPath<Stored>, data: NewDocument<NoInfer<Stored>>): string {
    const id = this.newId();
    this.set<AnyFields>([...collection, id], data as WriteMap);
    return id;
  }

  delete(path: DocumentPath): void {
    this.write({ kind: 'delete', path });
  }

  /** `correct` may change the document before it is stored. */
  write(write: Write, correct: Correction = (_before, after) => after): void {
    const before = this.get(write.path);
    const written = applyWrite(before, write, this.now);
    const after = written && correct(before, written);
    if (!before && !after) return;
    this.store.put(write.path, this.version, before, after);
    const key = write.path.join('/');
    const change = { path: write.path, after, version: after ? this.version : 0 };
    this.changed.set(key, { ...change, before: entryBefore(this.changed, key, before) });
    this.fresh.set(key, { ...change, before: entryBefore(this.fresh, key, before) });
  }

  /** Runs an action after the transaction is stored, for effects that can't be undone. */
  after(action: () => void): void {
    this.afterwards.push(action);
  }

  /**
   * Runs a part of the transaction whose failure must not stop the rest. Returns false if it has failed. Logs the error
   * only after the transaction, since a hosted project repeats the work several times.
   */
  attempt(name: string, work: () => void): boolean {
    try {
      work();
      return true;
    } catch (error) {
      this.after(() => logFailure(`${name} failed`, error));
      return false;
    }
  }

  get changes(): ReadonlyMap<string, Change> {
    return this.changed;
  }

  /** Returns the changes since the last call. */
  takeFresh(): Change[] {
    const fresh = [...this.fresh.values()];
    this.fresh = new Map();
    return fresh;
  }

  finish(): void {
    for (const action of this.afterwards) action();
  }
}

function entryBefore(changes: Map<string, Change>, key: string, before: StoredMap | undefined) {
  const earlier = changes.get(key);
  return earlier ? earlier.before : before;
}

/** Prefix of stored errors. No other response starts with it. */
const refusalMark = '!';

/** Returns the stored response of a request, or throws its stored error. */
function recall(answer: string): unknown {
  if (!answer.startsWith(refusalMark)) return fromText(answer);
  const { code, message, details } = fromText(answer.slice(refusalMark.length)) as unknown as ErrorText;
  throw new BackendError(code, message, details);
}

type Reaction = (change: Change, commit: OpenCommit) => void;

/** Runs the reactions to all changes, including those made by reactions. */
export function runReactions(commit: OpenCommit, react: Reaction): void {
  for (let round = 0; round < 20; round++) {
    const fresh = commit.takeFresh();
    if (fresh.length === 0) return;
    for (const change of fresh) react(change, commit);
  }
  throw new BackendError('internal', 'Reactions to a write go on for ever');
}

/** The result of a request that the phone has aborted before it was processed. */
export function cancelRequest(): never {
  throw new BackendError('deadline-exceeded', 'The request was taken back');
}

/** True if the error is the request's final result. After any other error, the phone may send the request again. */
export const isFinal = ({ code }: ErrorText): boolean => code !== 'unavailable' && code !== 'unauthenticated';

/** Runs transactions one after the other. Each is stored completely or not at all. */
export class Commits {
  private lastVersion: number;
  private lastTime = 0;
  private open = false;
  private readonly listeners: Array<(changes: ReadonlyMap<string, Change>) => void> = [];
  private readonly journal;

  constructor(
    readonly store: DocumentStore,
    private readonly react: Reaction,
    private readonly clock: () => number,
  ) {
    const { database } = store;
    database.exec(`
      CREATE TABLE IF NOT EXISTS requests (
        player TEXT NOT NULL, id TEXT NOT NULL, answer TEXT NOT NULL, at INTEGER NOT NULL,
        PRIMARY KEY (player, id)
      ) WITHOUT ROWID;
      CREATE INDEX IF NOT EXISTS requests_by_time ON requests (at);
    `);
    this.journal = {
      find: database.prepare<[string, string], { answer: string }>(
        'SELECT answer FROM requests WHERE player = ? AND id = ?',
      ),
      keep: database.prepare('INSERT INTO requests (player, id, answer, at) VALUES (?, ?, ?, ?)'),
      forget: database.prepare('DELETE FROM requests WHERE at < ?'),
      forgetPlayer: database.prepare('DELETE FROM requests WHERE player = ?'),
      countWrites: database.prepare<[], number>('SELECT total_changes()').pluck(),
    };
    this.lastVersion = store.lastVersion();
  }

  onCommit(listener: (changes: ReadonlyMap<string, Change>) => void): void {
    this.listeners.push(listener);
  }

  run<Answer>(work: (commit: OpenCommit) => Answer): Answer {
    if (this.open) throw new BackendError('internal', 'A transaction is open already');
    this.open = true;
    const time = this.nextTime();
    this.lastVersion = Math.max(this.lastVersion + 1, time);
    const now = new Timestamp(Math.floor(time / 1e6), (time % 1e6) * 1000);
    const commit = new OpenCommit(this.store, this.lastVersion, now);
    let answer: Answer;
    try {
      answer = this.store.database
        .transaction(() => {
          const worked = work(commit);
          runReactions(commit, this.react);
          this.store.checkWork();
          return worked;
        })
        .immediate();
    } finally {
      this.open = false;
    }
    // The changes are stored, so what follows must not be cancelled any more.
    this.store.begin();
    if (commit.changes.size > 0) for (const listener of this.listeners) listener(commit.changes);
    commit.finish();
    return answer;
  }

  /**
   * Like `run`, but processes a request only once: if it arrives again, on any connection, it gets the same response.
   * The response is stored together with the writes, so that it can't be lost when the connection is cut. Writes may
   * concern documents, accounts or files. Requests that write nothing are run again.
   */
  runOnce(
    playerId: string,
    requestId: string,
    work: (commit: OpenCommit) => unknown,
    refusalOf: (error: unknown) => ErrorText,
  ): unknown {
    const known = () => this.journal.find.get(playerId, requestId);
    const before = known();
    if (before) return recall(before.answer);
    try {
      return this.run((commit) => {
        const before = this.journal.countWrites.get();
        const answer = work(commit) ?? null;
        if (this.journal.countWrites.get() !== before) {
          this.journal.keep.run(playerId, requestId, toText(answer), this.clock());
        }
        return answer;
      });
    } catch (error) {
      if (this.store.takesLong) throw error;
      const refusal = refusalOf(error);
      // The writes are stored already; only something after them has failed.
      const now = known();
      if (now) return recall(now.answer);
      if (isFinal(refusal)) {
        this.journal.keep.run(playerId, requestId, refusalMark + toText(refusal), this.clock());
      }
      throw new BackendError(refusal.code, refusal.message, refusal.details);
    }
  }

  /** Runs work only once for a request id that isn't tied to a player. For data outside of the documents. */
  storeOnce(requestId: string, work: () => void): void {
    this.store.database.transaction(() => {
      if (this.journal.find.get('', requestId)) return;
      work();
      this.journal.keep.run('', requestId, 'null', this.clock());
    })();
  }

  /** Deletes the stored responses of a player, since they may contain personal data. */
  forgetPlayer(playerId: string): void {
    this.journal.forgetPlayer.run(playerId);
  }

  forgetRequests(olderThan: number): void {
    this.journal.forget.run(this.clock() - olderThan);
  }

  /**
   * Returns the time in microseconds, one more for each further commit in the same millisecond. Unlike versions, it
   * goes back when the clock does. Otherwise nothing would become due until the clock has caught up.
   */
  private nextTime(): number {
    const time = Math.floor(this.clock()) * 1000;
    const isSameMoment = this.lastTime >= time && this.lastTime < time + 999;
    this.lastTime = isSameMoment ? this.lastTime + 1 : time;
    return this.lastTime;
  }
}
