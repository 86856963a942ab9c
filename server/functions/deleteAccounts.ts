import type { StoredValue } from '../../src/backend/Documents';
import { Timestamp } from '../../src/backend/Timestamp';
import { deletionRequestShape } from '../../src/records/backendRecords';
import { type CollectionName, kindOf } from '../../src/records/collections';
import { collectionPath, documentPath } from '../../src/records/documentPath';
import { where } from '../../src/records/where';
import type { OpenCommit } from '../documents/Commits';
import { collectionName } from '../documents/DocumentStore';
import { dueIds } from './dueIds';
import type { FunctionScope, FunctionTopic } from './Functions';

const daySeconds = 24 * 60 * 60;
/** Days in which players can withdraw the deletion. */
export const deletionDelayDays = 7;

export const deletionTime = (askedAt: StoredValue | undefined): Timestamp =>
  new Timestamp((askedAt instanceof Timestamp ? askedAt.seconds : 0) + deletionDelayDays * daySeconds);

/** Hides the player at once; the account is deleted after some days. */
export function askForDeletion(documents: OpenCommit, playerId: string): void {
  const user = documentPath('users', playerId);
  const wasSuspended = documents.get(user)?.suspended === true;
  const request = deletionRequestShape.write({ playerId, askedAt: documents.now, wasSuspended });
  documents.set(documentPath('deletion_requests', playerId), request);
  documents.update(user, { suspended: true });
}

/** Keeps a suspension that existed before. */
export function withdrawDeletion(documents: OpenCommit, playerId: string): void {
  const request = documentPath('deletion_requests', playerId);
  const suspended = documents.get(request)?.wasSuspended === true;
  documents.update(documentPath('users', playerId), { suspended });
  documents.delete(request);
}

/** Documents deleted in one run. More would block all players for too long. */
const maxAtOnce = 500;
/**
 * Most of the player's own documents in one run, and most that it looks for below each. A hosted project reads all of
 * these before it deletes the first one.
 */
const maxOwned = 25;
const maxBelow = 100;
/** Most pictures deleted in one run. Each takes longer than a document. */
const maxFiles = 100;

/**
 * Deletes a part of the player's documents, or removes the player from those that others need. Returns their number.
 */
function removeDocuments(documents: OpenCommit, playerId: string, request: string): number {
  let done = 0;
  for (const { path, data } of documents.ownedBy(playerId, maxOwned)) {
    if (path.join('/') === request || done >= maxAtOnce) continue;
    const name = collectionName(path) as CollectionName;
    const left = kindOf(name).withoutPlayer?.(data, playerId);
    // A deleted group is cleared by a reaction, which leaves rewards that former members can still collect.
    const below = left || name === 'groups' ? [] : documents.below(path, maxBelow);
    for (const document of below) documents.delete(document.path);
    done += below.length + 1;
    if (left) documents.set(path, left);
    // Last, since the others are found through it.
    else if (below.length < maxBelow) documents.delete(path);
  }
  return done;
}

/** True for pictures of drawings and groups that still exist. */
function isStillShown(documents: OpenCommit, file: string): boolean {
  const [, folder, id = ''] = /^(game\/drawings\/|groups)\/([^/]+)\.png$/.exec(file) ?? [];
  if (!folder) return false;
  return documents.get(documentPath(folder === 'groups' ? 'groups' : 'drawings_v3', id)) !== undefined;
}

/** Returns the players whose account has to be deleted now. */
function dueAccounts({ documents }: FunctionScope, failed: ReadonlySet<string>): string[] {
  const due = new Timestamp(documents.now.seconds - deletionDelayDays * daySeconds);
  const isDue = where('deletion_requests', 'askedAt', '<=', due);
  return dueIds(documents, collectionPath('deletion_requests'), isDue, failed);
}

/**
 * Deletes a part of an account. The request is deleted last, in a run that finds nothing else, since a phone that was
 * still playing may have written something in between.
 */
function deleteAccount(scope: FunctionScope, playerId: string): void {
  const { documents, accounts, events, files, dismiss } = scope;
  const path = documentPath('deletion_requests', playerId);
  const request = documents.get(path);
  if (!request || deletionTime(request.askedAt).compare(documents.now) > 0) return;
  accounts.forget(playerId);
  events.forget(playerId);
  dismiss(playerId);
  // First, or each of the deleted games would be struck from the list, which may be long.
  documents.delete(documentPath('users/games', playerId, 'gameList'));
  if (removeDocuments(documents, playerId, path.join('/')) > 0) return;
  if (files.forget(playerId, maxFiles, (file) => isStillShown(documents, file))) return;
  documents.delete(path);
}

export const deletingAccounts = 'delete accounts';

export const accountDeletion: FunctionTopic = {
  jobs: [{ name: deletingAccounts, everySeconds: 60, due: dueAccounts, run: deleteAccount }],
};
