import type { IncomingHttpHeaders } from 'node:http';

/** Whether a page of this server asks. Only browsers name an origin, and no page can change what they say. */
export function isOwnPage({ origin = '', host, 'x-forwarded-host': asked }: IncomingHttpHeaders): boolean {
  // Some proxies put their own name in place of the one that the browser asked for.
  return URL.canParse(origin) && [host, asked].includes(new URL(origin).host);
}
