import { sessionMark } from '../shared/protocol';

/**
 * Safari deletes what scripts have stored after a week without a visit, including the only key to a guest's account.
 * So the server keeps a copy of the session in a cookie that scripts can't read and other origins can't use.
 */

/** False in phone apps: there the backend has another origin, and stored data isn't deleted. */
const isOwnServer = (url: string) =>
  typeof document !== 'undefined' && new URL(url, location.href).origin === location.origin;

const ask = (url: string, method: string, headers: Record<string, string> = {}) =>
  fetch(`${url}/session`, { method, headers, signal: AbortSignal.timeout(5000) }).catch(() => undefined);

/** Asks the server only if there is a copy, so that new players don't wait for a response. */
export async function readSessionCopy(url: string): Promise<string | undefined> {
  if (!isOwnServer(url) || !document.cookie.includes(`${sessionMark}=`)) return undefined;
  const answer = await ask(url, 'POST');
  return answer?.status === 200 ? answer.text() : undefined;
}

/** Deletes the copy if there is no secret. */
export function copySession(url: string, secret?: string): void {
  if (!isOwnServer(url)) return;
  if (secret) void ask(url, 'PUT', { authorization: `Bearer ${secret}` });
  else void ask(url, 'DELETE');
}
