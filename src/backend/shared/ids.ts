import { BackendError } from '../BackendError';

/**
 * Returns true for a single path segment. Ids come from links and from other players' documents, and must not lead to
 * another path.
 */
export const isId = (id: string): boolean => id !== '' && !id.includes('/') && id !== '.' && id !== '..';

export function checkedId(id: string): string {
  if (!isId(id)) throw new BackendError('invalid-argument', `Not an id: "${id}"`);
  return id;
}
