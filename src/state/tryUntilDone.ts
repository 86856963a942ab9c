import { delayMilliseconds } from './waits';

const firstPause = 500;
const maxPause = 4000;

/**
 * Runs a step until it succeeds or `isWanted` returns false, with growing pauses between the tries. Returns undefined
 * if it never succeeded. Fails at once with errors that aren't `worthRetrying`.
 */
export async function tryUntilDone<Value>(
  step: () => Promise<Value>,
  isWanted: () => boolean,
  worthRetrying: (error: unknown) => boolean = () => true,
): Promise<Value | undefined> {
  for (let pause = firstPause; isWanted(); pause = Math.min(2 * pause, maxPause)) {
    try {
      return await step();
    } catch (error) {
      if (!worthRetrying(error)) throw error;
      console.error('A step failed and is tried again', error);
      await delayMilliseconds(pause);
    }
  }
  return undefined;
}
