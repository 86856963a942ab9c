/**
 * Milliseconds after which a file is asked for anew rather than waited for; enough for the words on a slow connection.
 */
const fetchTimeout = 15_000;
/** A request without an answer by then may be lost: another one runs beside it. */
const secondRequestDelay = 4000;

/** Fetches a file from where the game itself came from; fails when it can't be had in time. */
export async function fetchGameFile(address: string, longestWait = fetchTimeout): Promise<Response> {
  const signal = AbortSignal.timeout(longestWait);
  const response = await new Promise<Response>((resolve, reject) => {
    let isAnswered = false;
    fetch(address, { signal })
      .then(resolve, reject)
      .finally(() => {
        isAnswered = true;
      });
    AbortSignal.timeout(secondRequestDelay).onabort = () => {
      // Browsers hold a second request for the same file back, unless it passes by what they keep.
      if (!isAnswered) fetch(address, { signal, cache: 'no-store' }).then(resolve, () => {});
    };
  });
  if (!response.ok) throw new Error(`${address} could not be fetched: ${response.status}`);
  return response;
}
