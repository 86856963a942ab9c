/** Milliseconds after which a file is asked for anew rather than waited for; enough for the words on a slow line. */
const longestFetch = 15_000;

/** Fetches a file from where the game itself came from; fails when it can't be had in time. */
export async function fetchGameFile(address: string, longestWait = longestFetch): Promise<Response> {
  const response = await fetch(address, { signal: AbortSignal.timeout(longestWait) });
  if (!response.ok) throw new Error(`${address} could not be fetched: ${response.status}`);
  return response;
}
