import { BackendError } from '../BackendError';

const graphUrl = 'https://graph.facebook.com/';
/** A page has up to 500 friends. */
const maxPages = 10;

/**
 * Returns the ids of friends who also play and have agreed to be found. If a later page can't be read, those of the
 * earlier ones count.
 */
export async function facebookFriends(permission: string): Promise<readonly string[]> {
  const friends: string[] = [];
  let next = `${graphUrl}me/friends?${new URLSearchParams({ fields: 'id', limit: '500', access_token: permission })}`;
  for (let page = 0; page < maxPages && next.startsWith(graphUrl); page++) {
    try {
      const answer = await fetch(next, { signal: AbortSignal.timeout(10_000) });
      if (!answer.ok)
        throw new BackendError('unauthenticated', 'Facebook does not name the friends any more');
      const { data, paging } = (await answer.json()) as {
        data?: ReadonlyArray<{ id?: unknown }>;
        paging?: { next?: unknown };
      };
      friends.push(...(data ?? []).flatMap(({ id }) => (typeof id === 'string' ? [id] : [])));
      next = String(paging?.next ?? '');
    } catch (error) {
      if (page === 0) {
        throw error instanceof BackendError
          ? error
          : new BackendError('unavailable', 'Facebook cannot be reached');
      }
      console.error('Some friends on Facebook could not be read', error);
      break;
    }
  }
  return friends;
}
