import { BackendError } from '../../backend/BackendError';
import type { Documents, Transaction } from '../../backend/Documents';
import type { Group } from '../../records/groups/Group';
import { openCollection } from '../openCollection';

/** Milliseconds after which a transaction is aborted. It is reported as failed only once it can't succeed any more. */
const timeout = 10_000;

/** Errors of the backend after which nothing is stored, and which an outdated group may have caused. */
const refusals: ReadonlySet<string> = new Set(['permission-denied', 'not-found', 'failed-precondition']);

/**
 * Runs a transaction that depends on a group. The group isn't part of it: any member changes it at any time, and could
 * keep all others from ever finishing. Instead the backend refuses what doesn't fit the group. After a refusal, or an
 * answer that the latest group may change, the transaction runs once more, now with the group as a part of it.
 */
export async function transactInGroup<Answer>(
  documents: Documents,
  groupId: string,
  run: (transaction: Transaction, group: Promise<Group | undefined>) => Promise<Answer>,
  mayChange: (answer: Answer) => boolean,
): Promise<Answer> {
  const groups = openCollection(documents, 'groups');
  const transact = (find: (transaction: Transaction) => Promise<Group | undefined>) =>
    documents.transaction((transaction) => run(transaction, find(transaction)), { timeout });
  const findLatest = async (transaction: Transaction) =>
    groups.read(await transaction.get(groups.document(groupId)));
  try {
    const answer = await transact(() => groups.get(groupId));
    if (!mayChange(answer)) return answer;
  } catch (error) {
    if (!(error instanceof BackendError && refusals.has(error.code))) throw error;
  }
  return transact(findLatest);
}
