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

/**
 * Waits for something while the page's timers and animations hurry; its clock must be installed. Not for anything
 * that the backend has to do first: the game would lose patience with it.
 */
export async function soon(awaited: Locator): Promise<Locator> {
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
  const drawings = found.map(({ data }) => readGameDrawingMap(data).meta);
  return drawings.reduce((one, other) => (one.createdAt.compare(other.createdAt) > 0 ? one : other)).word;
}

/** Taps the letters that are missing in the answer. */
export async function solve(page: Page, word: string): Promise<void> {
  for (const [place, letter] of [...word.toUpperCase()].entries()) {
    if (await button(page, `${letter} in place ${place + 1}`).count()) continue;
    await button(page, `Letter ${letter}`).first().click();
  }
}
