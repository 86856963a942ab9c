import type { Page } from 'playwright-core';
import { type OpenGame, openGame } from '../e2e/support/openGame';
import { newGuest, pickWord, sketch, startGameWith } from '../e2e/support/players';
import { button, newestWord, solve } from '../e2e/support/turns';
import type { Report } from './run';

const watched = 20;
const maxWork = 5;
const maxKilobytes = 300;
/** Milliseconds after which all sounds and animations have ended. */
const settleTime = 12_000;

/** Checks that a page that doesn't change uses no processor time, and that home loads few bytes. */
export async function run(report: Report): Promise<void> {
  const game = await openGame();
  const still = async (name: string, page: Page) => {
    await page.waitForTimeout(settleTime);
    const { frames, work } = await watch(page);
    const value = `${frames} frames, ${work.toFixed(1)} ms/s`;
    report(`${name}, ${watched} s at rest`, value, `0 frames, < ${maxWork} ms/s`, !frames && work < maxWork);
  };
  try {
    const [ada, bo] = await Promise.all([newGuest(game), newGuest(game)]);
    const { page } = ada;
    const size = await coldStart(game, page);
    report('cold start of a player, until home', `${size} KB`, `≤ ${maxKilobytes} KB`, size <= maxKilobytes);
    // By then, home's cards have changed for the last time.
    await page.waitForTimeout(60_000);
    await still('home', page);
    await button(page, 'SHOP').click();
    await still('shop', page);
    await button(page, 'GAMES').click();
    await startGameWith(ada, bo);
    await still('choice of words', page);
    await pickWord(ada, 'Easy');
    await still('drawing', page);
    await sketch(ada);
    await button(page, 'SEND').click();
    await bo.page.getByRole('listitem').getByText('Your turn to guess').click();
    await bo.page.getByText('You are guessing').waitFor();
    await bo.page.waitForTimeout(4000);
    await solve(bo.page, newestWord(game).word);
    await button(bo.page, 'DRAW').waitFor();
    await still('a finished guess', bo.page);
  } finally {
    await game.close();
  }
}

async function watch(page: Page): Promise<{ frames: number; work: number }> {
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Performance.enable');
  const busy = async () => {
    const { metrics } = await devTools.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
  };
  const browser = page.context().browser()!;
  await browser.startTracing(page, { categories: ['disabled-by-default-devtools.timeline.frame'] });
  const before = await busy();
  await page.waitForTimeout(watched * 1000);
  const work = ((await busy()) - before) / watched;
  const trace = JSON.parse((await browser.stopTracing()).toString()) as { traceEvents: { name: string }[] };
  await devTools.detach();
  return { frames: trace.traceEvents.filter(({ name }) => name === 'DrawFrame').length, work };
}

/** Returns the bytes that are loaded for a signed-in player whose browser has nothing cached. */
async function coldStart(game: OpenGame, page: Page): Promise<number> {
  const context = await game.browser.newContext({ storageState: await page.context().storageState() });
  const phone = await context.newPage();
  const devTools = await context.newCDPSession(phone);
  await devTools.send('Network.enable');
  let bytes = 0;
  devTools.on('Network.loadingFinished', ({ encodedDataLength }) => {
    bytes += encodedDataLength;
  });
  await phone.goto(game.url);
  await button(phone, 'New game').waitFor();
  await context.close();
  return Math.round(bytes / 1024);
}
