/** Milliseconds. Long enough for the word lists on a slow connection, after the first screens. */
const fetchTimeout = 30_000;
/** A request without a response after this many milliseconds may be lost, so a second one is sent beside it. */
const secondRequestDelay = 4000;

/** Loads a file from the server that the game was loaded from. Fails after the timeout. */
export async function fetchGameFile(address: string, timeout = fetchTimeout): Promise<Response> {
  const signal = AbortSignal.timeout(timeout);
  const response = await new Promise<Response>((resolve, reject) => {
    let isAnswered = false;
    fetch(address, { signal })
      .then(resolve, reject)
      .finally(() => {
        isAnswered = true;
      });
    AbortSignal.timeout(secondRequestDelay).onabort = () => {
      // `no-store`: browsers hold back a second request for the same file if it may use the cache.
      if (!isAnswered) fetch(address, { signal, cache: 'no-store' }).then(resolve, () => {});
    };
  });
  if (!response.ok) throw new Error(`${address} could not be fetched: ${response.status}`);
  return response;
}
