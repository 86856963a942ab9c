import { basePath } from '../../src/backend/shared/protocol';
import { errorText, statusOf } from '../errorText';
import type { PageResponse } from '../functions/Functions';
import type { HostedCommits } from './HostedCommits';

interface Asked {
  readonly method: string;
  /** With the path that the game's own pages have on every backend. */
  readonly address: string;
  readonly body: string;
  /** What an earlier part of the answer has named as its `next`. */
  readonly after?: string;
}

/** The same pages for browsers as on the local backend. */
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
