import type { Locator, Page } from 'playwright-core';
import { readGameDrawingMap } from '../../src/records/DrawingData';
import type { Word } from '../../src/records/Word';
import type { OpenGame } from './openGame';

export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });

/**
 * Taps a button in the frame in which it comes up. For what doesn't wait for the player: a tap from out here can come
 * seconds later on a busy machine.
 */
export const tapAtOnce = (page: Page, buttons: string, text: string) =>
  page.waitForFunction(
    ([buttons, text]) => {
      const all = [...document.querySelectorAll<HTMLElement>(buttons!)];
      const found = all.find((button) => button.textContent === text && !button.closest('[inert]'));
      found?.click();
      return found !== undefined;
    },
    [buttons, text],
  );

/** Returns where an element is once it has stopped moving. Anything sooner may miss it on a slow machine. */
export async function restingBox(element: Locator) {
  await element.scrollIntoViewIfNeeded();
  return (await element.boundingBox())!;
}

/** Finishes all animations that have an end. */
export const finishAnimations = (page: Page) =>
  page.evaluate(() => {
    for (const animation of document.getAnimations())
      if (Number.isFinite(Number(animation.effect?.getComputedTiming().endTime))) animation.finish();
  });

/**
 * Replaces the page's clock by a fake one. Loads the page again, since timers that are already running could not be
 * stopped any more.
 */
export async function takeClock(page: Page): Promise<void> {
  const url = page.url();
  await page.goto('about:blank');
  await page.clock.install();
  await page.goto(url);
}

/**
 * Waits for an element while the page's timers and animations run faster. Needs a fake clock (`takeClock`). Don't use
 * it while the backend has to do something first: the game's timeouts would pass too soon.
 */
export async function fastForwardUntil(awaited: Locator): Promise<Locator> {
  const first = awaited.first();
  const page = first.page();
  const end = Date.now() + 120_000;
  while (!(await first.isVisible())) {
    if (Date.now() > end) {
      throw new Error(`${awaited} did not come up, but:\n${await page.locator('body').ariaSnapshot()}`);
    }
    await page.clock.runFor(200);
    await finishAnimations(page);
  }
  return first;
}

/** Returns the word of the newest drawing. */
export function newestWord(game: OpenGame): Word {
  const found = game.documents((documents) => documents.query({ collection: ['drawings_v3'] }));
  // Pages with fake clocks have different times, so the order in which the backend stored the drawings counts.
  const { data } = found.reduce((one, other) => (one.version > other.version ? one : other));
  return readGameDrawingMap(data).meta.word;
}

/** Taps the letters that the answer still lacks. */
export async function solve(page: Page, word: string): Promise<void> {
  await page.getByLabel('Your answer').first().waitFor({ state: 'attached' });
  for (const [place, letter] of [...word.toUpperCase()].entries()) {
    // Found by its label: a panel that is about to leave may still hide the board's roles.
    if (await page.getByLabel(`${letter} in place ${place + 1}`, { exact: true }).count()) continue;
    await button(page, `Letter ${letter}`).first().click();
  }
}
