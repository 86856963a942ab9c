import { sessionMark } from '../shared/protocol';

/**
 * Safari forgets what scripts have stored after a week without a visit, and with it the only key to a guest's
 * account. So the server keeps a copy of the session in a cookie that no script reads and no other origin can use.
 */

/** In a phone's shell the backend is another origin, and what is stored lasts. */
const isOwnServer = (url: string) =>
  typeof document !== 'undefined' && new URL(url, location.href).origin === location.origin;

const ask = (url: string, method: string, headers: Record<string, string> = {}) =>
  fetch(`${url}/session`, { method, headers, signal: AbortSignal.timeout(5000) }).catch(() => undefined);

/** Of this player, or of anybody. */
export const hasSessionCopy = (uid = '') => !!globalThis.document?.cookie.includes(`${sessionMark}=${uid}`);

/** Newcomers have none and don't wait for an answer. */
export async function readSessionCopy(url: string): Promise<string | undefined> {
  if (!isOwnServer(url) || !hasSessionCopy()) return undefined;
  const answer = await ask(url, 'POST');
  return answer?.status === 200 ? answer.text() : undefined;
}

/** Without a secret the copy goes. */
export function copySession(url: string, secret?: string): void {
  if (!isOwnServer(url)) return;
  if (secret) void ask(url, 'PUT', { authorization: `Bearer ${secret}` });
  else void ask(url, 'DELETE');
}
