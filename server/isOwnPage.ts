import type { IncomingHttpHeaders } from 'node:http';

/** True if the request comes from a page of this server. Only browsers send an origin, and pages can't forge it. */
export function isOwnPage({ origin = '', host, 'x-forwarded-host': asked }: IncomingHttpHeaders): boolean {
  // Some proxies replace the host that the browser has asked for with their own.
  return URL.canParse(origin) && [host, asked].includes(new URL(origin).host);
}
