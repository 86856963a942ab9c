import { delayed, inTime } from '../state/waits';

/** A download that brings nothing for this many milliseconds is given up. A slow one may take as long as it needs. */
const silenceLimit = 15_000;
/** A request without a response after this many milliseconds may be lost, so a second one is sent beside it. */
const secondRequestDelay = 4000;

interface Answered {
  readonly request: AbortController;
  readonly response: Response;
}

/** Loads a file from the server that the game was loaded from. Fails when nothing arrives any more. */
export async function fetchGameFile(address: string): Promise<Response> {
  const requests: AbortController[] = [];
  const send = async (cache: RequestCache): Promise<Answered> => {
    const request = new AbortController();
    requests.push(request);
    const response = await fetch(address, { signal: request.signal, cache });
    if (!response.ok) throw new Error(`${address} could not be fetched: ${response.status}`);
    return { request, response };
  };
  const abortAllBut = (wanted?: AbortController) => {
    for (const request of requests) if (request !== wanted) request.abort();
  };
  let stopWaiting = () => {};
  const keepWaiting = () => {
    stopWaiting();
    stopWaiting = delayed(silenceLimit, abortAllBut);
  };

  keepWaiting();
  const first = send('default');
  // `no-store`: browsers hold back a second request for the same file if it may use the cache.
  const { request, response } =
    (await inTime(secondRequestDelay, first)) ?? (await Promise.any([first, send('no-store')]));
  // Two downloads would share a slow connection.
  abortAllBut(request);
  const watch = new TransformStream<Uint8Array, Uint8Array>({
    start: keepWaiting,
    transform(part, file) {
      keepWaiting();
      file.enqueue(part);
    },
    flush: () => stopWaiting(),
  });
  return new Response(response.body?.pipeThrough(watch), response);
}
