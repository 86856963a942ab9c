import type { Page } from 'playwright-core';
import type { Report } from './run';

/** Browsers don't report shorter frames. */
const shortest = 50;

/**
 * Slows down the page like a slow phone. Each call of the returned function gives the duration of the longest frame
 * since the last call, or 0 if none took over 50 ms.
 */
export async function watchFrames(page: Page, slowdown = 4): Promise<() => Promise<number>> {
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  const found = await page.evaluateHandle(() => {
    const found = { longest: 0 };
    new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) found.longest = Math.max(found.longest, duration);
    }).observe({ type: 'long-animation-frame' });
    return found;
  });
  return () =>
    found.evaluate((found) => {
      const { longest } = found;
      found.longest = 0;
      return longest;
    });
}

export function reportFrame(report: Report, name: string, frame: number, limit = shortest): void {
  const shown = frame ? `${frame.toFixed(0)} ms` : `under ${shortest} ms`;
  report(name, shown, `no frame over ${limit} ms`, frame <= limit);
}
