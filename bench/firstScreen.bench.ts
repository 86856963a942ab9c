import { readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';
import { gameDir, openGame } from '../e2e/support/openGame';
import type { Report } from './run';

const visits = 5;

type Noted = Window & { firstScripts?: string[] };

/** Runs in the page. What is asked for once the launch picture gives way is only preloaded, however slow the phone is. */
function noteScripts(): void {
  new MutationObserver((_, observer) => {
    if (!document.querySelector('#launch.leaving')) return;
    observer.disconnect();
    const paths = performance.getEntriesByType('resource').map(({ name }) => new URL(name).pathname);
    (window as Noted).firstScripts = paths.filter((path) => path.endsWith('.js'));
  }).observe(document, { subtree: true, childList: true, attributes: true, attributeFilter: ['class'] });
}

/**
 * Measures what new players wait for: the size of the first screen's scripts, and the time until it can be tapped.
 */
export async function run(report: Report): Promise<void> {
  const game = await openGame();
  const times: number[] = [];
  let scripts: string[] = [];
  try {
    for (let visit = 0; visit < visits; visit++) {
      const context = await game.browser.newContext({ viewport: { width: 390, height: 844 } });
      const page = await context.newPage();
      await page.addInitScript(noteScripts);
      const session = await context.newCDPSession(page);
      await session.send('Emulation.setCPUThrottlingRate', { rate: 4 });
      const start = performance.now();
      await page.goto(game.url, { waitUntil: 'commit' });
      await page.getByRole('button', { name: 'Play as Guest' }).click({ trial: true });
      times.push(performance.now() - start);
      scripts = await page.evaluate(() => (window as Noted).firstScripts ?? []);
      await context.close();
    }
  } finally {
    await game.close();
  }
  const bytes = scripts.reduce((sum, path) => sum + gzipSync(readFileSync(`${gameDir}${path}`)).length, 0);
  const median = times.sort((a, b) => a - b)[Math.floor(visits / 2)] as number;
  report(
    'script of the first screen, compressed',
    `${(bytes / 1024).toFixed(0)} KB`,
    '≤ 140 KB',
    bytes > 0 && bytes <= 140 * 1024,
  );
  report(
    'until the first screen can be tapped, slowed 4 times',
    `${median.toFixed(0)} ms`,
    '≤ 2500 ms',
    median <= 2500,
  );
}
