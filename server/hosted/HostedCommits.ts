import type { Firestore, Transaction } from 'firebase-admin/firestore';
import { BackendError } from '../../src/backend/BackendError';
import type { DocumentPath, StoredMap } from '../../src/backend/Documents';
import { receiptPath } from '../../src/backend/shared/protocol';
import { fromText, toText } from '../../src/backend/shared/values';
import { Timestamp } from '../../src/backend/Timestamp';
import type { AccessRules } from '../documents/AccessRules';
import { OpenCommit, runReactions } from '../documents/Commits';
import type { StoredKinds } from '../documents/DocumentStore';
import { Functions, type FunctionTopic } from '../functions/Functions';
import { Lookups } from './Lookups';
import { listChanges } from './ownedDocuments';
import type { Project } from './Project';
import { RunDocuments } from './RunDocuments';
import { farewellPath, surroundings } from './surroundings';
import { form, TransactionReads } from './TransactionReads';

/** What a hosted game is made of. */
export interface HostedGame {
  readonly store: Firestore;
  readonly project: Project;
  readonly kinds: StoredKinds;
  readonly rules: AccessRules;
  readonly topics: readonly FunctionTopic[];
  readonly clock: () => number;
}

interface Run {
  readonly commit: OpenCommit;
  readonly functions: Functions;
}

interface Asked {
  /** The player who asks; nobody for what the backend does by itself. */
  readonly playerId?: string;
  /** What has written something under this id before only gets its answer again. */
  readonly requestId?: string;
}

interface Outcome<Answer> {
  readonly answer: Answer;
  /** Whether the project has something of it to show. */
  readonly isStored: boolean;
  /** For what cannot be taken back. */
  finish?(): void;
}

/** Each begins with what the former one has found missing; a move of the game takes about five. */
const mostRuns = 50;
/** Phones try for weeks to send what they have. */
const memory = 30 * 24 * 3600;

/** Carries out writes as `Commits` does, with the same rules and reactions, in transactions of the hosted project. */
export class HostedCommits {
  constructor(readonly game: HostedGame) {}

  async run<Answer>(work: (run: Run) => Answer, asked: Asked = {}): Promise<Outcome<Answer>> {
    const begun: Array<Promise<void>> = [];
    const begin = (follow: () => Promise<void>) => begun.push(follow());
    const outcome = await this.game.store
      .runTransaction((transaction) => this.attempt(transaction, work, begin, asked))
      .catch((error) => {
        throw refusalOf(error);
      });
    outcome.finish?.();
    for (const followed of await Promise.allSettled(begun)) {
      if (followed.status === 'rejected') console.error('What follows from a write failed', followed.reason);
    }
    return outcome;
  }

  private async attempt<Answer>(
    transaction: Transaction,
    work: (run: Run) => Answer,
    begin: (follow: () => Promise<void>) => void,
    { playerId, requestId }: Asked,
  ): Promise<Outcome<Answer>> {
    const { store, project, kinds, topics, clock } = this.game;
    const reads = new TransactionReads(store, transaction);
    const receipt = playerId && requestId ? receiptPath(playerId, requestId) : undefined;
    const known = receipt && (await reads.get(receipt));
    if (known) return { answer: fromText(String(known.data.answer)) as Answer, isStored: true };
    const lookups = new Lookups();
    for (let count = 0; count < mostRuns; count++) {
      // No two changes of a document have the same version, whatever the clocks say.
      const version = Math.max(clock() * 1000, reads.newest + 1);
      const documents = new RunDocuments(reads, lookups, kinds);
      const commit = new OpenCommit(documents, version);
      const functions = new Functions(topics, surroundings(commit, lookups, project, begin));
      let result: { readonly answer: Answer } | { readonly error: unknown };
      try {
        // Their phone may prove for another hour who they were.
        const isGone = playerId && commit.get(farewellPath(playerId));
        if (isGone) throw new BackendError('unauthenticated', 'The account was deleted');
        const answer = work({ commit, functions });
        runReactions(commit, (change, open) => functions.react(change, open));
        result = { answer };
      } catch (error) {
        result = { error };
      }
      if (!(await lookups.settle())) continue;
      if ('error' in result) throw result.error;
      const { answer } = result;
      const isStored = this.write(transaction, commit);
      if (isStored && receipt) {
        const until = new Timestamp(commit.now.seconds + memory);
        put(store, transaction, receipt, version, { answer: toText(answer ?? null), until });
      }
      for (const [key, path] of documents.crowded) {
        const isGone = commit.changes.has(key) && !commit.get(path);
        if (isGone) commit.after(() => begin(() => this.clear(path)));
      }
      return { answer, isStored, finish: () => commit.finish() };
    }
    throw new BackendError('resource-exhausted', 'The request leads too far');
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

  private write(transaction: Transaction, { changes, version }: OpenCommit): boolean {
    const { store, kinds } = this.game;
    for (const change of changes.values()) {
      if (!change.before && !change.after) continue;
      put(store, transaction, change.path, version, change.after);
      for (const { entry, path } of listChanges(change, kinds)) {
        put(store, transaction, entry, version, path === undefined ? undefined : { path });
      }
    }
    return changes.size > 0;
  }
}

function put(
  store: Firestore,
  transaction: Transaction,
  path: DocumentPath,
  version: number,
  data: StoredMap | undefined,
): void {
  const at = store.doc(path.join('/'));
  if (data) transaction.set(at, form.write({ version, data }));
  else transaction.delete(at);
}

/** Too late, too much, overtaken again and again, out of reach: the same request can be carried out later. */
const passing: ReadonlySet<unknown> = new Set([4, 8, 10, 14]);

function refusalOf(error: unknown): unknown {
  const code = (error as { code?: unknown } | null)?.code;
  return passing.has(code) ? new BackendError('unavailable', 'The project cannot do it now') : error;
}
