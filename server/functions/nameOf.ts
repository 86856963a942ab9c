import { documentPath } from '../../src/records/documentPath';
import { playerDisplayName } from '../../src/records/PlayerRecord';
import { readUserData } from '../../src/records/UserData';
import { defaultPresence } from '../../src/records/UserPresenceData';
import type { OpenCommit } from '../documents/Commits';

/** Returns the name that other players see. */
export function nameOf(documents: OpenCommit, playerId: string): string {
  const user = documents.get(documentPath('users', playerId));
  return user ? playerDisplayName({ user: readUserData(user), presence: defaultPresence }) : 'Somebody';
}
