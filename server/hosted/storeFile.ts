import { BackendError } from '../../src/backend/BackendError';
import { fileLimit, randomId } from '../../src/backend/shared/protocol';
import { isStoredMap } from '../../src/backend/shared/values';
import { checkText, refuse } from '../documents/checks';
import { checkFileHeaders, checkFileWrite, checkPicture } from '../files/fileRules';
import { fileEntry } from './functionScopeFor';
import type { HostedCommits } from './HostedCommits';

/** Stores a picture if the player may write to its path. */
export async function storeFile(commits: HostedCommits, playerId: string, sent: unknown): Promise<void> {
  if (!isStoredMap(sent)) refuse('Not a file');
  const path = checkText(sent.path, 'A path');
  const cacheControl = checkText(sent.cacheControl ?? 'private, max-age=0', 'A cache rule', 100);
  const contentType = checkFileHeaders(sent.contentType, cacheControl);
  const bytes = Buffer.from(checkText(sent.bytes, 'A file', 2 * fileLimit), 'base64');
  if (bytes.length > fileLimit) throw new BackendError('resource-exhausted', 'The file is too large');
  checkPicture(bytes);
  const key = randomId(40);
  await commits.run(
    ({ commit }) => {
      const ownerOf = (file: string) => commit.get(fileEntry(file))?.player as string | undefined;
      checkFileWrite(playerId, path, { store: commit.store, files: { ownerOf } });
      commit.set(fileEntry(path), { path, player: playerId, key });
    },
    { playerId },
  );
  await commits.game.project.storeFile(path, key, { contentType, cacheControl, bytes });
}
