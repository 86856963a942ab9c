import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { readEventDrawingMap } from '../src/records/DrawingData';
import { eventShape } from '../src/records/events/EventRecord';
import { readPlayerInventory } from '../src/records/PlayerInventory';
import { type OpenGame, openGame } from './support/openGame';
import { newGuest } from './support/players';
import { button, fastForwardUntil, solve, takeClock } from './support/turns';

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
});
afterAll(() => game?.close());

const setHidden = (page: Page, isHidden: boolean) =>
  page.evaluate((value) => {
    Object.defineProperty(document, 'hidden', { configurable: true, value });
    document.dispatchEvent(new Event('visibilitychange'));
  }, isHidden);

it('an event is played from its announcement to its last reward, once', async () => {
  const { id, page } = await newGuest(game);
  const [event] = game.documents((documents) => documents.query({ collection: ['events'], limit: 1 }));
  const eventId = event!.id;
  const stored = (...path: string[]) => game.documents((documents) => documents.get(path));
  const purse = () => readPlayerInventory(stored('inventory', id)!);
  const wordOf = (level: number) =>
    readEventDrawingMap(stored('events', eventId, 'drawings', `level_${level}`)).meta.word.word;
  const guess = async (level: number) => {
    await page.getByText(`${level}/5`).first().waitFor();
    await solve(page, wordOf(level));
  };
  game.documents((documents) => {
    documents.update(['events', eventId], [[['data', 'num_levels'], 5]]);
    documents.update(['users', id], [[['level'], 3]]);
  });
  const { coins } = purse();
  await page.evaluate(() => localStorage.removeItem('CapacitorStorage.event_announcement'));
  await takeClock(page);

  const announcement = page.getByRole('dialog');
  await announcement.getByRole('button', { name: 'PLAY EVENT' }).click();
  await button(page, 'Next').click();
  await button(page, 'Play').click();
  await guess(1);
  await (await fastForwardUntil(button(page, 'LEVEL 2'))).click();

  // Leaving a level must neither change its letters nor add time.
  await page.getByText('2/5').first().waitFor();
  const [letter] = wordOf(2);
  await button(page, `Letter ${letter}`).first().click();
  await fastForwardUntil(button(page, /^CONTINUE/));
  await page.reload();
  await button(page, /EVENTS$/).click();
  await button(page, /LEVEL 1\/5/).click();
  await (await fastForwardUntil(button(page, /^CONTINUE/))).click();
  await button(page, `${letter} in place 1`).waitFor();
  // Of the 30 seconds that were bought, some may have passed.
  await page.getByText(/^00:(30|[12]\d)$/).waitFor();
  await expect.poll(() => purse().coins).toBe(coins - 20);

  // A level goes on in the tab that opened it last.
  const other = await page.context().newPage();
  await other.goto(game.url);
  for (const tab of [other, page]) {
    await button(tab, /EVENTS$/).click();
    await button(tab, /LEVEL 1\/5/).click();
    await button(tab, `${letter} in place 1`).waitFor();
    const left = tab === other ? page : other;
    await left.getByText('Your guess goes on in another tab.').waitFor();
  }
  await other.close();
  await guess(2);

  // A level that opens while the player is in another app waits for them.
  const next = await fastForwardUntil(button(page, 'LEVEL 3'));
  await setHidden(page, true);
  await next.click();
  await page.getByText('3/5').first().waitFor();
  await page.clock.runFor(3000);
  await page.getByText(`00:${eventShape.read(event!.data).data.levels[2]!.timeout}`).waitFor();
  await setHidden(page, false);
  await guess(3);
  await (await fastForwardUntil(button(page, 'LEVEL 4'))).click();

  await page.getByText('4/5').first().waitFor();
  await (await fastForwardUntil(button(page, /^Skip level/))).click();
  await page.getByText('5/5').first().waitFor();
  expect(await page.getByText('on another phone').count()).toBe(0);
  await guess(5);
  await (await fastForwardUntil(button(page, 'OKAY'))).click();

  await page.getByText('COMPLETED!').waitFor();
  // Three levels earned three tokens each, the one with bought time none, and the skipped one cost one. The first box
  // opens at eight.
  await expect
    .poll(() => stored('private_user', id, 'events', eventId))
    .toMatchObject({ level: 5, token: 8, milestone: 1 });
  await expect.poll(() => purse().coins).toBe(coins - 20 + 15);
  expect(purse().colors.filter(({ count }) => count === 5)).toHaveLength(5);
});
