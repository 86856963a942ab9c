import { BackendError } from '../BackendError';

/** Ids come from links and from other players' documents; only a single segment may enter a path. */
export const isId = (id: string): boolean => id !== '' && !id.includes('/') && id !== '.' && id !== '..';

export function checkedId(id: string): string {
  if (!isId(id)) throw new BackendError('invalid-argument', `Not an id: "${id}"`);
  return id;
}
