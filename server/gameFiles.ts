import { existsSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import compression from 'compression';
import sirv from 'sirv';

type Answer = (request: IncomingMessage, response: ServerResponse) => void;

/** The one kind of range that the file server understands: from one byte to another, or to the end. */
function isRange(range = ''): boolean {
  const [, start, end] = /^bytes=(\d{1,15})-(\d{1,15})?$/.exec(range) ?? [];
  return start !== undefined && (end === undefined || (Number(end) > 0 && Number(start) <= Number(end)));
}

/** Serves the built game; every address that is no file opens it. Built files never change under their names. */
export function serveGame(folder: string | undefined): Answer {
  const notBuilt: Answer = (_request, response) => {
    response.writeHead(404, { 'content-type': 'text/plain' }).end('The game has not been built.');
  };
  if (!folder || !existsSync(folder)) return notBuilt;
  const files = sirv(folder, {
    single: true,
    etag: true,
    brotli: true,
    setHeaders: (response, path) => {
      const isBuilt = path.startsWith('/built/');
      // Text by its nature, but by no name that a browser or the compression knows.
      if (path.endsWith('.data')) response.setHeader('content-type', 'text/plain');
      // Phones ask it whether invitations may open the app. Its name says nothing of its type.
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
    // Whoever gets the whole file instead of a part knows what to do with it.
    if (!isRange(request.headers.range)) delete request.headers.range;
    compress(request, response, () => files(request, response, () => notFound(response)));
  };
}
