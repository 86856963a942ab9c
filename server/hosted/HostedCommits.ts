import { FieldPath, FieldValue, type Transaction } from 'firebase-admin/firestore';
import { BackendError } from '../../src/backend/BackendError';
import type { DocumentPath, StoredMap } from '../../src/backend/Documents';
import { type ErrorText, receiptPath } from '../../src/backend/shared/protocol';
import { fromText, toText } from '../../src/backend/shared/values';
import { Timestamp } from '../../src/backend/Timestamp';
import { isFinal } from '../documents/Commits';
import { errorText } from '../errorText';
import { deletedAccountPath, type Starter } from './functionScopeFor';
import { listChanges } from './ownedDocuments';
import { type HostedGame, type RunResult, runUntilResolved, type Work } from './runUntilResolved';
import { documentFormat, TransactionReads } from './TransactionReads';

interface Asked {
  /** The player who sent the request; undefined for the backend's own work. */
  readonly playerId?: string;
  /** A request that was stored under this id before isn't run again, but gets its first response. */
  readonly requestId?: string;
  /** Converts an error to the one that the phone gets. */
  readonly refusalOf?: (error: unknown) => ErrorText;
  /** Usually only reads, so a read-only transaction without locks is tried first. */
  readonly isQuestion?: boolean;
}

export interface Answered<Answer> {
  readonly answer: Answer;
  /** True if the request has changed documents. */
  readonly isStored: boolean;
}

/** Seconds for which receipts are stored. Phones may retry a request for weeks. */
const memory = 30 * 24 * 3600;
const maxTries = 20;

/** Stores writes in transactions of the hosted project, with the same rules and reactions as `Commits`. */
export class HostedCommits {
  /** Settles when the last retry is done. */
  private retries: Promise<unknown> = Promise.resolve();

  constructor(readonly game: HostedGame) {}

  async run<Answer>(work: Work<Answer>, asked: Asked = {}): Promise<Answered<Answer>> {
    const { playerId, requestId, refusalOf = errorText, isQuestion } = asked;
    const begun: Array<Promise<void>> = [];
    const begin = (follow: () => Promise<void>) => void begun.push(follow());
    const starter: Starter = {
      begin,
      afterwards: (more) =>
        begin(async () => void (await this.run(({ commit, functions }) => more(functions.scope(commit))))),
    };
    const checked: Work<Answer> = (run) => {
      // A phone's token stays valid for up to an hour after the account was deleted.
      if (playerId && run.commit.get(deletedAccountPath(playerId))) {
        throw new BackendError('unauthenticated', 'The account was deleted');
      }
      return work(run);
    };
    const { store } = this.game;
    const receipt = playerId && requestId ? receiptPath(playerId, requestId) : undefined;
    const look = async (transaction: Transaction): Promise<RunResult<Answer> | Answered<Answer>> => {
      const known = receipt && (await transaction.get(store.doc(receipt.join('/')))).data();
      if (known?.refusal) throw refusalFrom(fromText(String(known.refusal)) as unknown as ErrorText);
      if (known) return { answer: fromText(String(known.answer)) as Answer, isStored: true };
      return runUntilResolved(this.game, new TransactionReads(store, transaction), checked, starter);
    };
    let done: RunResult<Answer> | Answered<Answer> | undefined;
    let refusal: ErrorText | undefined;
    try {
      if (isQuestion) done = await store.runTransaction(look, { readOnly: true });
      if (!done || ('commit' in done && done.commit.changes.size > 0)) {
        done = await this.transact(async (transaction) => {
          refusal = undefined;
          try {
            const found = await look(transaction);
            if ('commit' in found) this.write(transaction, found, receipt);
            return found;
          } catch (error) {
            // Errors of the project itself aren't stored as a refusal, so that the request can be retried.
            if (!receipt || !(error instanceof BackendError)) throw error;
            refusal = refusalOf(error);
            if (isFinal(refusal)) this.keep(transaction, receipt, { refusal: toText(refusal) });
            return undefined;
          }
        });
      }
    } catch (error) {
      throw troubleOf(error);
    }
    if (!done) throw refusalFrom(refusal!);
    if (!('commit' in done)) return done;
    done.commit.finish();
    for (const followed of await Promise.allSettled(begun)) {
      if (followed.status === 'rejected') console.error('A reaction to a write failed', followed.reason);
    }
    return { answer: done.answer, isStored: done.commit.changes.size > 0 };
  }

  /**
   * Counts how often a request was sent again, and refuses it for good after too many times. Otherwise a request that
   * always fails would hold up all later ones. Counted before each try, since the request may crash the whole
   * process.
   */
  async countTry(playerId: string, requestId: string): Promise<void> {
    const path = receiptPath(playerId, `${requestId}.tries`);
    const { answer: tries } = await this.run(({ commit }) => {
      if (commit.get(receiptPath(playerId, requestId))) return 0;
      const count = Number(commit.get(path)?.count ?? 0) + 1;
      commit.set(path, { count, until: new Timestamp(commit.now.seconds + memory) });
      return count;
    });
    if (tries > maxTries) throw new BackendError('internal', 'The project cannot do this');
  }

  /**
   * Runs a transaction. The project refuses transactions that conflict, e.g. when many members write a group's race
   * at once. Those are retried one after the other, or they would conflict again and again.
   */
  private async transact<Answer>(work: (transaction: Transaction) => Promise<Answer>): Promise<Answer> {
    const { store } = this.game;
    try {
      return await store.runTransaction(work, { maxAttempts: 1 });
    } catch (error) {
      if (!isTemporary(error)) throw error;
    }
    const retry = this.retries.then(() => store.runTransaction(work));
    this.retries = retry.catch(() => {});
    return retry;
  }

  private write(
    transaction: Transaction,
    { answer, commit }: RunResult<unknown>,
    receipt?: DocumentPath,
  ): void {
    const { store, kinds } = this.game;
    const { changes, version } = commit;
    const put = (path: DocumentPath, data: StoredMap | undefined, before?: StoredMap) => {
      const at = store.doc(path.join('/'));
      if (!data) transaction.delete(at);
      else if (!before) transaction.set(at, documentFormat.write({ version, data }));
      else {
        const [first, value, ...more] = documentFormat
          .writeChanges(before, { version, data })
          .flatMap(([field, now]) => [
            new FieldPath(...field),
            now === undefined ? FieldValue.delete() : now,
          ]);
        transaction.update(at, first as FieldPath, value, ...more);
      }
    };
    for (const change of changes.values()) {
      if (!change.before && !change.after) continue;
      put(change.path, change.after, change.before);
      for (const { entry, path } of listChanges(change, kinds)) {
        put(entry, path === undefined ? undefined : { path });
      }
    }
    if (changes.size > 0 && receipt) this.keep(transaction, receipt, { answer: toText(answer ?? null) });
  }

  private keep(transaction: Transaction, receipt: DocumentPath, told: StoredMap): void {
    const until = new Timestamp(Math.floor(this.game.clock() / 1000) + memory);
    transaction.set(
      this.game.store.doc(receipt.join('/')),
      documentFormat.write({ version: 1, data: { ...told, until } }),
    );
  }
}

const refusalFrom = ({ code, message, details }: ErrorText) => new BackendError(code, message, details);

/** gRPC codes of temporary errors. The project's own package retries them a few times, too. */
const temporaryErrors: ReadonlySet<unknown> = new Set([1, 2, 4, 8, 10, 13, 14, 16]);

const isTemporary = (error: unknown) => temporaryErrors.has((error as { code?: unknown } | null)?.code);

const troubleOf = (error: unknown) =>
  isTemporary(error) ? new BackendError('unavailable', 'The project cannot do it now') : error;
