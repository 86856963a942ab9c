import { showToast } from '../overlays/toasts';

/** Milliseconds. On a slow connection the answer comes after all that is loading already. */
const answerTimeout = 15_000;

/**
 * Returns the game's page as the server has it now, or undefined without a connection. Networks that ask for a login
 * answer with their own page.
 */
async function currentPage(): Promise<string | undefined> {
  try {
    const signal = AbortSignal.timeout(answerTimeout);
    const response = await fetch(location.pathname, { cache: 'no-store', signal });
    const page = await response.text();
    return response.ok && page.includes(document.title) ? page : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Loads the game anew if its server answers, and returns whether it does. Without a connection the browser would replace
 * the game with its own error page. Does nothing if it isn't needed any more by the time of the answer.
 */
export async function reloadGame(isNeeded = () => true): Promise<boolean> {
  const isReachable = (await currentPage()) !== undefined;
  if (!isNeeded()) return isReachable;
  if (isReachable) location.reload();
  else showToast('No connection. Please try again.');
  return isReachable;
}

/**
 * Loads a part of the game. The game starts anew if the server has another version by now: the files of this one may be
 * gone for good.
 */
export async function loadPart<Part>(load: () => Promise<Part>): Promise<Part> {
  try {
    return await load();
  } catch (error) {
    const start = document.querySelector<HTMLScriptElement>('script[type="module"][src]');
    const page = start && (await currentPage());
    if (!page || page.includes(new URL(start.src).pathname)) throw error;
    location.reload();
    return new Promise(() => {});
  }
}
