import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page } from 'playwright-core';
import { build } from 'vite';
import { launchBrowser } from '../e2e/support/launchBrowser';
import { serveGame } from '../server/gameFiles';
import type { Report } from './run';

const folder = '.cache/board';
const maxRatio = 3;

/** Measures the letter board of a production build on a phone four times slower than this computer. */
export async function run(report: Report): Promise<void> {
  await build({
    logLevel: 'error',
    build: { outDir: folder, emptyOutDir: true, rollupOptions: { input: 'e2e/board/board.html' } },
  });
  const server = createServer(serveGame(folder)).listen(0);
  const browser = await launchBrowser();
  try {
    const { port } = server.address() as AddressInfo;
    const loads: { words: number; requests: number }[] = [];
    const frames: number[] = [];
    for (let visit = 0; visit < 9; visit += 1) {
      const page = await (await browser.newContext()).newPage();
      await page.goto(`http://localhost:${port}/e2e/board/board.html`, { waitUntil: 'networkidle' });
      const devTools = await page.context().newCDPSession(page);
      await devTools.send('Emulation.setCPUThrottlingRate', { rate: 4 });
      loads.push(await page.evaluate('timesToLoadWords()'));
      frames.push(...(await framesOfTaps(page)));
      await page.close();
    }
    // Compares sums, since a throttled browser doesn't run evenly, but stops now and then.
    const sum = (part: 'words' | 'requests') => loads.reduce((total, load) => total + load[part], 0);
    const ratio = sum('words') / sum('requests');
    report(
      'words fetched, deciphered and ready, beside bare requests',
      `${ratio.toFixed(2)} x`,
      `at most ${maxRatio} x`,
      ratio <= maxRatio,
    );
    const last = Math.max(...frames);
    report('a tapped letter shows in the answer', `frame ${last}`, 'frame 1 after the lift', last <= 1);
  } finally {
    await browser.close();
    server.close();
  }
}

async function framesOfTaps(page: Page): Promise<number[]> {
  await page.evaluate("deal('CATAMARAN', 'CATAMARANXYZ')");
  const frames: number[] = [];
  for (const letter of 'CATAM') {
    const tile = page.getByRole('button', { name: `Letter ${letter}`, exact: true }).first();
    const shown = page.evaluate<number>('framesUntilShown()');
    await tile.click();
    frames.push(await shown);
  }
  return frames;
}
