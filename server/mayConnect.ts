import type { IncomingMessage } from 'node:http';

/** Where the phone's shell says that the game comes from. */
const shellOrigins: ReadonlySet<string> = new Set([
  'capacitor://localhost',
  'https://localhost',
  'http://localhost',
]);

/**
 * Whether a page may open a line: the game's own, wherever it is served from, and the phone's shell. Any other page
 * that a player happens to look at may not. Only browsers name an origin, and no page can change what they say.
 */
export function mayConnect({ headers }: IncomingMessage, others: readonly string[] = []): boolean {
  const { origin } = headers;
  if (origin === undefined || shellOrigins.has(origin) || others.includes(origin)) return true;
  // Some proxies put their own name in place of the one that the browser asked for.
  const served = [headers.host, headers['x-forwarded-host']];
  return URL.canParse(origin) && served.includes(new URL(origin).host);
}
