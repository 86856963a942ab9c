import type { Locator, Page } from 'playwright-core';
import { openGame } from '../e2e/support/openGame';
import { newGuest } from '../e2e/support/players';
import { button } from '../e2e/support/turns';
import { robotHousehold } from '../server/robots/robotHousehold';
import type { Report } from './run';
import { middleOf, tap } from './tap';
import { reportFrame, watchFrames } from './watchFrames';

const slowdown = 6;
const maxFrame = 75;
const rounds = 3;

/** The way from home to a board, and what to tap for each step. */
const steps: Readonly<Record<string, (page: Page, opponent: string) => Locator>> = {
  groups: (page) => button(page, 'GROUPS'),
  shop: (page) => button(page, 'SHOP'),
  games: (page) => button(page, 'GAMES'),
  'new game': (page) => button(page, 'New game'),
  'choice of words': (page, opponent) =>
    page.getByRole('dialog').getByRole('button').filter({ hasText: opponent }),
  board: (page) => button(page, /^Easy/),
};

/** Measures whether pages and popups open on a cheap phone without holding it up. */
export async function run(report: Report): Promise<void> {
  const game = await openGame([robotHousehold]);
  const frames = Object.keys(steps).map(() => [] as number[]);
  try {
    for (let round = 0; round < rounds; round++) {
      const [opponent, { page }] = [await newGuest(game), await newGuest(game)];
      await page.waitForTimeout(5000);
      const longest = await watchFrames(page, slowdown);
      for (const [at, find] of Object.values(steps).entries()) {
        const place = await middleOf(find(page, opponent.name));
        // Looking for the element has slowed down the page.
        await page.waitForTimeout(1000);
        await longest();
        await tap(page, place);
        await page.waitForTimeout(3000);
        frames[at]!.push(await longest());
      }
      for (const one of [page, opponent.page]) await one.context().close();
    }
  } finally {
    await game.close();
  }
  for (const [at, name] of Object.keys(steps).entries()) {
    // Takes the smoothest round, since other programs on the computer can slow one down.
    reportFrame(report, `${name} opens, slowed ${slowdown} times`, Math.min(...frames[at]!), maxFrame);
  }
}
