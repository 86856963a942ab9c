import { delayMilliseconds } from './waits';

const firstPause = 500;
const maxPause = 8000;

/** Runs a step until it succeeds or `isWanted` returns false, with growing pauses between the tries. */
export async function tryUntilDone(step: () => Promise<void>, isWanted: () => boolean): Promise<void> {
  for (let pause = firstPause; isWanted(); pause = Math.min(2 * pause, maxPause)) {
    try {
      return await step();
    } catch (error) {
      console.error('A step failed and is tried again', error);
      await delayMilliseconds(pause);
    }
  }
}
