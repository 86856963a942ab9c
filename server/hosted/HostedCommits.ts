import { FieldPath, FieldValue, type Transaction } from 'firebase-admin/firestore';
import { BackendError } from '../../src/backend/BackendError';
import type { DocumentPath, StoredMap } from '../../src/backend/Documents';
import { type ErrorText, receiptPath } from '../../src/backend/shared/protocol';
import { fromText, toText } from '../../src/backend/shared/values';
import { Timestamp } from '../../src/backend/Timestamp';
import { isFinal } from '../documents/Commits';
import { errorText } from '../errorText';
import { deletedAccountPath } from './functionScopeFor';
import { listChanges } from './ownedDocuments';
import {
  type HostedGame,
  type RunResult,
  runUntilResolved,
  type StartSideEffect,
  type Work,
} from './runUntilResolved';
import { documentFormat, TransactionReads } from './TransactionReads';

interface Asked {
  /** The player who asks; nobody for what the backend does by itself. */
  readonly playerId?: string;
  /** What was answered under this id before only gets its answer again, unless it was a mere question. */
  readonly requestId?: string;
  /** What the phone is told of a failure. */
  readonly refusalOf?: (error: unknown) => ErrorText;
  /** It writes nothing, as a rule: what it looks at stays free for others. */
  readonly isQuestion?: boolean;
}

export interface Answered<Answer> {
  readonly answer: Answer;
  /** Whether the project has something of it to show. */
  readonly isStored: boolean;
}

/** Phones try for weeks to send what they have. */
const memory = 30 * 24 * 3600;
const maxTries = 20;

/** Carries out writes as `Commits` does, with the same rules and reactions, in transactions of the hosted project. */
export class HostedCommits {
  /** Settles when the last of those that try again is done. */
  private retries: Promise<unknown> = Promise.resolve();

  constructor(readonly game: HostedGame) {}

  async run<Answer>(work: Work<Answer>, asked: Asked = {}): Promise<Answered<Answer>> {
    const { playerId, requestId, refusalOf = errorText, isQuestion } = asked;
    const begun: Array<Promise<void>> = [];
    const begin: StartSideEffect = (follow) => begun.push(follow());
    const checked: Work<Answer> = (run) => {
      // Their phone may prove for another hour who they were.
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
      return runUntilResolved(this.game, new TransactionReads(store, transaction), checked, begin);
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
            // What the project itself fails at is tried again.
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
    for (const path of done.leftovers) begin(() => this.clear(path));
    for (const followed of await Promise.allSettled(begun)) {
      if (followed.status === 'rejected') console.error('What follows from a write failed', followed.reason);
    }
    return { answer: done.answer, isStored: done.commit.changes.size > 0 };
  }

  /**
   * What cannot be done now is sent again later, and all that comes behind it waits. So further tries are counted, each
   * before it begins, for it may end the whole program; in the end the request is refused for good.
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
   * Many may write the same document at once, such as a group's race. The project refuses those that are in each other's
   * way; they try again one after the other, or they would meet again and again.
   */
  private async transact<Answer>(work: (transaction: Transaction) => Promise<Answer>): Promise<Answer> {
    const { store } = this.game;
    try {
      return await store.runTransaction(work, { maxAttempts: 1 });
    } catch (error) {
      if (!isPassing(error)) throw error;
    }
    const retry = this.retries.then(() => store.runTransaction(work));
    this.retries = retry.catch(() => {});
    return retry;
  }

  /** Removes what is left below a document that is gone. */
  private async clear(path: DocumentPath): Promise<void> {
    for (let left = 1; left > 0; ) {
      const { answer } = await this.run(({ commit }) => {
        const below = commit.below(path);
        for (const document of below) commit.delete(document.path);
        return below.length;
      });
      left = answer;
    }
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

/** What the project's own package tries again as well, a few times: the same request can be carried out later. */
const passing: ReadonlySet<unknown> = new Set([1, 2, 4, 8, 10, 13, 14, 16]);

const isPassing = (error: unknown) => passing.has((error as { code?: unknown } | null)?.code);

const troubleOf = (error: unknown) =>
  isPassing(error) ? new BackendError('unavailable', 'The project cannot do it now') : error;
