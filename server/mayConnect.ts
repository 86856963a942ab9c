import type { IncomingMessage } from 'node:http';
import { isOwnPage } from './isOwnPage';

/** Where the phone's shell says that the game comes from. */
const shellOrigins: ReadonlySet<string> = new Set([
  'capacitor://localhost',
  'https://localhost',
  'http://localhost',
]);

/**
 * Whether a page may open a line: the game's own, wherever it is served from, and the phone's shell. Any other page
 * that a player happens to look at may not.
 */
export function mayConnect({ headers }: IncomingMessage, others: readonly string[] = []): boolean {
  const { origin } = headers;
  if (origin === undefined || shellOrigins.has(origin) || others.includes(origin)) return true;
  return isOwnPage(headers);
}
