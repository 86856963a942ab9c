import type { Locator, Page } from 'playwright-core';
import { readGameDrawingMap } from '../../src/records/DrawingData';
import type { Word } from '../../src/records/Word';
import type { OpenGame } from './openGame';

export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });

/** Brings every movement that has an end to it. */
export const finishAnimations = (page: Page) =>
  page.evaluate(() => {
    for (const animation of document.getAnimations())
      if (Number.isFinite(Number(animation.effect?.getComputedTiming().endTime))) animation.finish();
  });

/** Puts the page's time into the test's hands. A page that has timers already could never stop them again. */
export async function takeClock(page: Page): Promise<void> {
  const url = page.url();
  await page.goto('about:blank');
  await page.clock.install();
  await page.goto(url);
}

/**
 * Waits for something while the page's timers and animations hurry; its clock must be installed. Not for anything
 * that the backend has to do first: the game would lose patience with it.
 */
export async function fastForwardUntil(awaited: Locator): Promise<Locator> {
  const first = awaited.first();
  const page = first.page();
  const end = Date.now() + 120_000;
  while (!(await first.isVisible())) {
    if (Date.now() > end) throw new Error(`${awaited} did not come up`);
    await page.clock.runFor(200);
    await finishAnimations(page);
  }
  return first;
}

/** The word that was drawn last. */
export function newestWord(game: OpenGame): Word {
  const found = game.documents((documents) => documents.query({ collection: ['drawings_v3'] }));
  // Pages whose clocks hurry don't agree on the time: the order in which the backend got them counts.
  const { data } = found.reduce((one, other) => (one.version > other.version ? one : other));
  return readGameDrawingMap(data).meta.word;
}

/** Taps the letters that are missing in the answer. */
export async function solve(page: Page, word: string): Promise<void> {
  for (const [place, letter] of [...word.toUpperCase()].entries()) {
    if (await button(page, `${letter} in place ${place + 1}`).count()) continue;
    await button(page, `Letter ${letter}`).first().click();
  }
}
