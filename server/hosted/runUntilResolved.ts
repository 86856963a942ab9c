import type { Firestore } from 'firebase-admin/firestore';
import { BackendError } from '../../src/backend/BackendError';
import { Timestamp } from '../../src/backend/Timestamp';
import type { AccessRules } from '../documents/AccessRules';
import { OpenCommit, runReactions } from '../documents/Commits';
import type { StoredKinds } from '../documents/DocumentStore';
import { Functions, type FunctionTopic } from '../functions/Functions';
import { DeferredLookups } from './DeferredLookups';
import { functionScopeFor, type Starter } from './functionScopeFor';
import type { Project } from './Project';
import { RunDocuments } from './RunDocuments';
import type { TransactionReads } from './TransactionReads';

/** Everything that the game consists of on a hosted project. */
export interface HostedGame {
  readonly store: Firestore;
  readonly project: Project;
  readonly kinds: StoredKinds;
  readonly rules: AccessRules;
  readonly topics: readonly FunctionTopic[];
  readonly clock: () => number;
}

export type Work<Answer> = (run: { readonly commit: OpenCommit; readonly functions: Functions }) => Answer;

export interface RunResult<Answer> {
  readonly answer: Answer;
  readonly commit: OpenCommit;
}

/** Every run can discover new reads. A game move needs up to six runs. */
const maxRuns = 50;

/**
 * Runs the work and the reactions to it, again and again until all documents that they read are loaded. Writes
 * nothing yet.
 */
export async function runUntilResolved<Answer>(
  { project, kinds, topics, clock }: HostedGame,
  reads: TransactionReads,
  work: Work<Answer>,
  starter: Starter,
): Promise<RunResult<Answer>> {
  const lookups = new DeferredLookups();
  // The same for all runs. Otherwise a query for recent documents would be a new one each time, and never be resolved.
  const time = clock();
  for (let count = 0; count < maxRuns; count++) {
    // Always higher than the versions that were read, even if the clocks of two instances differ.
    const version = Math.max(time * 1000, reads.newest + 1);
    const documents = new RunDocuments(reads, lookups, kinds);
    const commit = new OpenCommit(documents, version, Timestamp.fromMillis(time));
    const functions = new Functions(topics, functionScopeFor(commit, lookups, project, starter));
    let result: { readonly answer: Answer } | { readonly error: unknown };
    try {
      const answer = work({ commit, functions });
      runReactions(commit, (change, open) => functions.react(change, open));
      result = { answer };
    } catch (error) {
      result = { error };
    }
    if (!(await lookups.settle())) continue;
    if ('error' in result) throw result.error;
    return { answer: result.answer, commit };
  }
  throw new BackendError('resource-exhausted', 'The request leads too far');
}
