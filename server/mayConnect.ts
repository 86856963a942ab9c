import type { IncomingMessage } from 'node:http';
import { isOwnPage } from './isOwnPage';

/** Origins of the game in phone apps. */
const shellOrigins: ReadonlySet<string> = new Set([
  'capacitor://localhost',
  'https://localhost',
  'http://localhost',
]);

/**
 * True if a page may connect: the game's own page on any host, and the phone apps. Other pages that a player happens
 * to visit may not.
 */
export function mayConnect({ headers }: IncomingMessage, others: readonly string[] = []): boolean {
  const { origin } = headers;
  if (origin === undefined || shellOrigins.has(origin) || others.includes(origin)) return true;
  return isOwnPage(headers);
}
