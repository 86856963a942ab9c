import { BackendError } from '../BackendError';

const graphUrl = 'https://graph.facebook.com/';
/** A page has up to 500 friends. */
const maxPages = 10;

interface FriendsPage {
  readonly ids: readonly string[];
  /** Address of the next page, or an empty text. */
  readonly next: string;
}

/**
 * Returns the ids of friends who also play and have agreed to be found. If a later page can't be read, those of the
 * earlier ones count.
 */
export async function facebookFriends(permission: string): Promise<readonly string[]> {
  const query = new URLSearchParams({ fields: 'id', limit: '500', access_token: permission });
  const first = await fetchPage(`${graphUrl}me/friends?${query}`);
  const friends = [...first.ids];
  let { next } = first;
  try {
    for (let page = 1; page < maxPages && next.startsWith(graphUrl); page++) {
      const found = await fetchPage(next);
      friends.push(...found.ids);
      next = found.next;
    }
  } catch (error) {
    console.error('Some friends on Facebook could not be read', error);
  }
  return friends;
}

async function fetchPage(address: string): Promise<FriendsPage> {
  const answer = await fetch(address, { signal: AbortSignal.timeout(10_000) });
  if (!answer.ok) throw new BackendError('unauthenticated', 'Facebook does not name the friends any more');
  const { data, paging } = (await answer.json()) as {
    data?: ReadonlyArray<{ id?: unknown }>;
    paging?: { next?: unknown };
  };
  const ids = (data ?? []).flatMap(({ id }) => (typeof id === 'string' ? [id] : []));
  return { ids, next: String(paging?.next ?? '') };
}
