import { basePath } from '../../src/backend/shared/protocol';
import { errorText, statusOf } from '../errorText';
import type { PageResponse } from '../functions/Functions';
import type { HostedCommits } from './HostedCommits';

interface Asked {
  readonly method: string;
  /** URL with the path that the game's pages have on all backends. */
  readonly address: string;
  readonly body: string;
  /** The `next` of the previous part, for responses in several parts. */
  readonly after?: string;
}

/** Returns the game's pages for browsers, the same ones as on the local backend. */
export async function handlePageRequest(
  commits: HostedCommits,
  { method, address, body, after }: Asked,
): Promise<PageResponse> {
  try {
    const { pathname, searchParams: query } = new URL(address, 'http://localhost');
    if (after) query.set('after', after);
    const path = pathname.replace(new RegExp(`^${basePath}`), '');
    const form = new URLSearchParams(method === 'POST' ? body : '');
    const request = { method: method === 'POST' ? 'POST' : 'GET', query, form } as const;
    const { answer } = await commits.run(({ commit, functions }) => functions.page(path, request, commit), {
      isQuestion: method !== 'POST',
    });
    return answer;
  } catch (error) {
    const text = errorText(error);
    return { status: statusOf[text.code] ?? 500, type: 'application/json', body: JSON.stringify(text) };
  }
}
