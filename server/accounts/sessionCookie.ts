import type { IncomingMessage, ServerResponse } from 'node:http';
import { BackendError } from '../../src/backend/BackendError';
import { basePath, sessionMark } from '../../src/backend/shared/protocol';
import { isOwnPage } from '../isOwnPage';
import type { Accounts } from './Accounts';

const cookieName = 'session';
/** Seconds; the maximum in browsers. */
const lifetime = 400 * 24 * 60 * 60;

/** Stores (PUT), returns (POST) and deletes (DELETE) a browser's session. Only for pages of this server. */
export function handleSessionCookieRequest(
  accounts: Accounts,
  { method, headers }: IncomingMessage,
  response: ServerResponse,
): void {
  // Browsers send the origin with each of these methods.
  if (!isOwnPage(headers)) throw new BackendError('permission-denied', 'Only for pages of this server');
  const sent =
    method === 'PUT' ? headers.authorization?.replace(/^Bearer /, '') : readCookie(headers.cookie ?? '');
  const secret = method === 'DELETE' ? '' : (sent ?? '');
  const user = accounts.userOf(secret);
  const rules = `SameSite=Strict; Max-Age=${user ? lifetime : 0}${headers.origin?.startsWith('https:') ? '; Secure' : ''}`;
  response.writeHead(user && method === 'POST' ? 200 : 204, {
    'content-type': 'application/json',
    'cache-control': 'no-store',
    'set-cookie': [
      `${cookieName}=${user ? secret : ''}; HttpOnly; Path=${basePath}/session; ${rules}`,
      `${sessionMark}=${user ? 'yes' : ''}; Path=/; ${rules}`,
    ],
  });
  response.end(user && method === 'POST' ? JSON.stringify({ secret, user }) : undefined);
}

function readCookie(cookies: string): string | undefined {
  return cookies
    .split('; ')
    .find((cookie) => cookie.startsWith(`${cookieName}=`))
    ?.slice(cookieName.length + 1);
}
