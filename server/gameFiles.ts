import { existsSync, readdirSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import type { Readable } from 'node:stream';
import compression from 'compression';
import sirv from 'sirv';

type Answer = (request: IncomingMessage, response: ServerResponse) => void;

/** True for ranges that the file server supports: from one byte to another, or to the end. */
function isRange(range = ''): boolean {
  const [, start, end] = /^bytes=(\d{1,15})-(\d{1,15})?$/.exec(range) ?? [];
  return start !== undefined && (end === undefined || (Number(end) > 0 && Number(start) <= Number(end)));
}

/**
 * A game that is open while it is updated asks for pictures at their address in its own version. It gets the new ones,
 * or its screens would lose their pictures until the player closes it.
 */
function currentAddress(folder: string, address: string): string {
  const [, version] = /^\/built\/(pictures-\w+)\//.exec(address) ?? [];
  const built = join(folder, 'built');
  if (!version || existsSync(join(built, version)) || !existsSync(built)) return address;
  const current = readdirSync(built).find((name) => name.startsWith('pictures-'));
  return current ? address.replace(version, current) : address;
}

/**
 * Serves the built game. URLs without a file return the game's page. Files below `built/` never change, so browsers
 * may cache them for ever.
 */
export function serveGame(folder: string | undefined): Answer {
  const notBuilt: Answer = (_request, response) => {
    response.writeHead(404, { 'content-type': 'text/plain' }).end('The game has not been built.');
  };
  if (!folder || !existsSync(folder)) return notBuilt;
  const files = sirv(folder, {
    // Looks for files at each request, so that an update of the game is served at once.
    dev: true,
    single: true,
    etag: true,
    brotli: true,
    setHeaders: (response, path) => {
      const isBuilt = path.startsWith('/built/');
      // These files are text, but neither browsers nor the compression know their extension.
      if (path.endsWith('.data')) response.setHeader('content-type', 'text/plain');
      // Phones read this file to learn whether invitation links may open the app. It has no extension to tell its
      // type.
      if (path.endsWith('/apple-app-site-association'))
        response.setHeader('content-type', 'application/json');
      response.setHeader('cache-control', isBuilt ? 'public, max-age=31536000, immutable' : 'no-cache');
    },
  });
  const compress = compression() as unknown as (...args: [...Parameters<Answer>, next: () => void]) => void;
  const notFound = (response: ServerResponse) => {
    response.writeHead(404, { 'content-type': 'text/plain' }).end('Not found');
  };
  return (request, response) => {
    // Ignores unsupported ranges. Clients must accept the whole file instead of a part.
    if (!isRange(request.headers.range)) delete request.headers.range;
    request.url = currentAddress(folder, request.url ?? '/');
    // An update may remove a file while the game is served. Unhandled, that would end the process.
    response.on('pipe', (file: Readable) => file.on('error', () => response.destroy()));
    compress(request, response, () => files(request, response, () => notFound(response)));
  };
}
