import type { IncomingMessage, ServerResponse } from 'node:http';
import { BackendError } from '../src/backend/BackendError';
import { basePath, fileLimit } from '../src/backend/local/protocol';
import { errorText } from './errorText';
import type { Services } from './Services';

type Answer = (services: Services, request: IncomingMessage, response: ServerResponse, url: URL) => unknown;

const statusOf: Partial<Record<string, number>> = {
  unauthenticated: 401,
  'permission-denied': 403,
  'not-found': 404,
  'invalid-argument': 400,
  'resource-exhausted': 413,
};

export async function answerHttp(
  services: Services,
  _gameDir: string | undefined,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  try {
    const url = new URL(request.url ?? '/', 'http://localhost');
    const answer = routes.find(
      ([method, path]) => method === request.method && url.pathname.startsWith(path),
    );
    if (!answer) throw new BackendError('not-found', 'Nothing here');
    await answer[2](services, request, response, url);
  } catch (error) {
    const text = errorText(error);
    response.writeHead(statusOf[text.code] ?? 500, { 'content-type': 'application/json' });
    response.end(JSON.stringify(text));
  }
}

const upload: Answer = async (services, request, response, url) => {
  const session = request.headers.authorization?.replace(/^Bearer /, '') ?? '';
  const user = services.accounts.userOf(session);
  if (!user) throw new BackendError('unauthenticated', 'Nobody is signed in');
  const path = url.searchParams.get('path') ?? '';
  const bytes = await readBody(request, fileLimit);
  services.files.put(user.uid, path, {
    contentType: request.headers['content-type'] ?? 'application/octet-stream',
    cacheControl: url.searchParams.get('cache') ?? 'private, max-age=0',
    bytes,
  });
  response.writeHead(204).end();
};

const download: Answer = (services, _request, response, url) => {
  const file = services.files.read(url.pathname.slice(`${basePath}/files/`.length));
  if (!file) throw new BackendError('not-found', 'No such file');
  response.writeHead(200, {
    'content-type': file.contentType,
    'cache-control': file.cacheControl,
    'content-length': file.bytes.length,
    'access-control-allow-origin': '*',
    // Whatever a player uploaded is never run as a page.
    'x-content-type-options': 'nosniff',
    'content-security-policy': "default-src 'none'; sandbox",
  });
  response.end(file.bytes);
};

const routes: ReadonlyArray<readonly [method: string, path: string, answer: Answer]> = [
  ['PUT', `${basePath}/files`, upload],
  ['GET', `${basePath}/files/`, download],
];

async function readBody(request: IncomingMessage, limit: number): Promise<Buffer> {
  const parts: Buffer[] = [];
  let size = 0;
  for await (const part of request as AsyncIterable<Buffer>) {
    size += part.length;
    if (size > limit) throw new BackendError('resource-exhausted', 'The file is too large');
    parts.push(part);
  }
  return Buffer.concat(parts);
}
