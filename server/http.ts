import type { IncomingMessage, ServerResponse } from 'node:http';
import { BackendError } from '../src/backend/BackendError';
import { basePath, fileLimit } from '../src/backend/shared/protocol';
import { providerPage } from './accounts/providerPage';
import { handleSessionCookieRequest } from './accounts/sessionCookie';
import { errorText, statusOf } from './errorText';
import { checkFileHeaders, checkFileWrite, checkPicture } from './files/fileRules';
import type { PageResponse } from './functions/Functions';
import { networkOf } from './networkOf';
import { fontPath, readFont } from './page';
import type { Services } from './Services';
import type { UnfinishedMessages } from './UnfinishedMessages';

interface Exchange {
  readonly services: Services;
  readonly request: IncomingMessage;
  readonly response: ServerResponse;
  /** The path without `basePath`. */
  readonly path: string;
  readonly query: URLSearchParams;
}

const formLimit = 64 * 1024;
const filePortion = 256 * 1024;
/** Milliseconds that a client has to receive a part of a response before it is disconnected. */
const portionTimeout = 60_000;

/**
 * In phone apps the game has another origin. Allowing all origins is safe, since sessions are sent in a header and
 * not in a cookie.
 */
const openToApps = {
  'access-control-allow-origin': '*',
  'access-control-allow-methods': 'GET, PUT',
  'access-control-allow-headers': 'authorization, content-type',
};

/** Handles all requests outside of the WebSocket: files and pages. */
export async function handleHttpRequest(
  services: Services,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  try {
    const url = new URL(request.url ?? '/', 'http://localhost');
    const path = url.pathname.slice(basePath.length);
    await answer({ services, request, response, path, query: url.searchParams });
  } catch (error) {
    // The client has disconnected. The request then has no socket.
    if (response.destroyed || request.socket?.destroyed !== false) return;
    const text = errorText(error);
    if (response.headersSent) return void response.destroy();
    // `close`: the rest of a refused upload isn't read.
    response.writeHead(statusOf[text.code] ?? 500, {
      'content-type': 'application/json',
      connection: 'close',
      // Without these headers, apps couldn't read the error and would take it for a lost connection.
      ...openToApps,
    });
    response.end(JSON.stringify(text));
  }
}

function answer(exchange: Exchange): void | Promise<void> {
  const { request, response, path, services } = exchange;
  const isRead = request.method === 'GET' || request.method === 'HEAD';
  if (path === '/alive') {
    return void response.writeHead(204, { 'cache-control': 'no-store', ...openToApps }).end();
  }
  if (path === '/session') return handleSessionCookieRequest(services.accounts, request, response);
  if (path === '/files' && request.method === 'OPTIONS')
    return void response.writeHead(204, openToApps).end();
  if (path === '/files' && request.method === 'PUT') return storeFile(exchange);
  if (path.startsWith('/files/') && isRead) return sendFile(exchange);
  if (path === fontPath && isRead) return sendFont(response);
  if (path === '/provider' || services.functions.hasPage(path)) return sendPage(exchange);
  throw new BackendError('not-found', 'Nothing here');
}

/** Requests of browsers don't tell who the player is. */
const payersOf = (request: IncomingMessage) => [networkOf(request)];

async function storeFile({ services, request, response, query }: Exchange): Promise<void> {
  const session = request.headers.authorization?.replace(/^Bearer /, '') ?? '';
  const user = services.accounts.userOf(session);
  if (!user) throw new BackendError('unauthenticated', 'Nobody is signed in');
  const path = query.get('path') ?? '';
  checkFileWrite(user.uid, path, services);
  const cacheControl = query.get('cache') ?? 'private, max-age=0';
  const contentType = checkFileHeaders(request.headers['content-type'], cacheControl);
  let bytes: Buffer | undefined = checkPicture(await readBody(request, fileLimit, services.unfinished));
  // Counts as unfinished until it is stored.
  services.unfinished.note(request, bytes.length, () => {
    bytes = undefined;
    request.destroy();
  });
  try {
    await services.queue.run([user.uid, ...payersOf(request)], () => {
      if (!bytes) throw new BackendError('unavailable', 'Too many files at once');
      services.files.put(user.uid, path, { contentType, cacheControl, bytes });
    });
  } finally {
    services.unfinished.end(request);
  }
  response.writeHead(204, openToApps).end();
}

async function sendFile({ services, request, response, path }: Exchange): Promise<void> {
  const address = path.slice('/files/'.length);
  const file = services.files.find(address);
  if (!file) throw new BackendError('not-found', 'No such file');
  response.writeHead(200, {
    'content-type': file.contentType,
    'cache-control': file.cacheControl,
    'content-length': file.size,
    ...openToApps,
    // Uploaded files must never run as a page.
    'x-content-type-options': 'nosniff',
    'content-security-policy': "default-src 'none'; sandbox",
  });
  for (let start = 0; request.method === 'GET' && start < file.size; start += filePortion) {
    const read = () => services.files.readPart(address, start, filePortion);
    const part = await services.queue.run(payersOf(request), read, file.size > filePortion);
    // The file was replaced during the download.
    if (!part) return void response.destroy();
    if (!(await sendPortion(response, part))) return;
  }
  response.end();
}

/**
 * Sends a part of a response and waits until the client has received enough. Otherwise unread data would fill the
 * memory. Returns false if the client has disconnected.
 */
async function sendPortion(response: ServerResponse, portion: string | Buffer): Promise<boolean> {
  if (response.destroyed) return false;
  if (!response.write(portion)) {
    await new Promise<void>((resolve) => {
      const timer = setTimeout(() => response.destroy(), portionTimeout);
      const end = () => {
        clearTimeout(timer);
        response.off('drain', end).off('close', end);
        resolve();
      };
      response.on('drain', end).on('close', end);
    });
  }
  return !response.destroyed;
}

/** Sends the font of the backend's own pages. */
function sendFont(response: ServerResponse): void {
  response.writeHead(200, { 'content-type': 'font/woff2', 'cache-control': 'public, max-age=604800' });
  response.end(readFont());
}

async function sendPage({ services, request, response, path, query }: Exchange): Promise<void> {
  const method = request.method === 'POST' ? 'POST' : 'GET';
  const form = new URLSearchParams(
    method === 'POST' ? (await readBody(request, formLimit, services.unfinished)).toString() : '',
  );
  const ask = (): Promise<PageResponse> =>
    services.queue.run(payersOf(request), () =>
      path === '/provider'
        ? { body: providerPage(services, query, form) }
        : services.commits.run((documents) =>
            services.functions.page(path, { method, query, form }, documents),
          ),
    );
  let { status = 200, type = 'text/html; charset=utf-8', body, next } = await ask();
  response.writeHead(status, { 'content-type': type, 'cache-control': 'no-store' });
  while (next) {
    if (!(await sendPortion(response, body))) return;
    query.set('after', next);
    ({ body, next } = await ask());
  }
  if (await sendPortion(response, body)) response.end();
}

async function readBody(
  request: IncomingMessage,
  limit: number,
  unfinished: UnfinishedMessages,
): Promise<Buffer> {
  const parts: Buffer[] = [];
  let size = 0;
  try {
    // Stays open after an error, or the client would never learn about it.
    for await (const part of request.iterator({ destroyOnReturn: false }) as AsyncIterable<Buffer>) {
      size += part.length;
      if (size > limit) throw new BackendError('resource-exhausted', 'Too large');
      parts.push(part);
      unfinished.note(request, size, () => request.destroy());
    }
  } finally {
    unfinished.end(request);
  }
  return Buffer.concat(parts);
}
