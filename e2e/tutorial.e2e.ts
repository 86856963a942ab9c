import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { type OpenGame, openGame } from './support/openGame';
import { playerIdOf } from './support/players';
import { button, fastForwardUntil, restingBox, takeClock } from './support/turns';

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
});
afterAll(() => game?.close());

async function newcomer(): Promise<Page> {
  const page = await game.phone();
  await takeClock(page);
  await button(page, 'Play as Guest').click();
  return page;
}

async function scribble(page: Page): Promise<void> {
  const board = await restingBox(page.getByLabel('Drawing canvas'));
  await page.mouse.move(board.x + 80, board.y + 80);
  await page.mouse.down();
  await page.mouse.move(board.x + 250, board.y + 200, { steps: 8 });
  await page.mouse.up();
}

it('leads a new player through the first game with Pencilo', async () => {
  const page = await newcomer();
  await (await fastForwardUntil(button(page, 'PLAY'))).click();
  await (await fastForwardUntil(button(page, /HOUSE/))).click();

  await fastForwardUntil(page.getByText('Pick the size of'));
  await button(page, 'Pen size 3').click();
  await fastForwardUntil(page.getByText('Pick a color'));
  await scribble(page);
  expect(
    await page.getByRole('button', { name: 'SEND', includeHidden: true }).getAttribute('aria-disabled'),
  ).toBe('true');
  await button(page, 'Blue').click();
  await fastForwardUntil(button(page, 'Start drawing'));
  // A stroke that begins on the sample continues on the board.
  await scribble(page);
  await button(page, 'SEND').click();

  await (await fastForwardUntil(button(page, 'OKAY'))).click();
  await (await fastForwardUntil(button(page, 'WATCH'))).click();
  await (await fastForwardUntil(button(page, 'GUESS'))).click();

  await fastForwardUntil(page.getByText('Tap letters into'));
  await fastForwardUntil(button(page, / in place 1$/));
  // The hint is free here, and taps on it solve the whole word.
  const [hint, end] = [button(page, 'Hint, free'), button(page, 'PLAY NOW')];
  while (!(await end.isVisible())) {
    // Not a real click, since the celebration covers the board before the button to go on shows.
    if (await hint.count()) await hint.dispatchEvent('click');
    await page.clock.runFor(1500);
  }
  await end.click();
  // From here on the backend has to answer, so time may not run faster.
  await button(page, 'Start a new game').click();
  await page.getByRole('searchbox', { name: 'Search Friends' }).waitFor();
});

it('can be restarted from every step, and can be skipped', async () => {
  game.server.services.config.set({ ftue_skip_enabled: true });
  const page = await newcomer();
  await (await fastForwardUntil(button(page, 'PLAY'))).click();
  await fastForwardUntil(page.getByText('Select a Word'));
  await button(page, 'Back').click();
  const skip = await fastForwardUntil(button(page, 'Skip Practice'));
  // The hint waits for a player who goes to another tab first, even if the game is closed meanwhile. Time stands still
  // between looks for that tab, or the hint could come first on a busy machine.
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 1000));
  await skip.click();
  const shop = page.locator('[data-home-tabs] button:not([inert] *)', { hasText: 'SHOP' });
  while (!(await shop.isVisible())) await page.clock.runFor(20);
  await shop.dispatchEvent('click');
  await page.clock.resume();
  await page.locator('[aria-pressed=true]', { hasText: 'SHOP' }).waitFor();
  await page.clock.runFor(3000);
  expect(await button(page, 'Start a new game').count()).toBe(0);
  // Before that, the practice game would be offered once more.
  const id = await playerIdOf(page);
  await vi.waitFor(() => expect(game.documents((documents) => documents.get(['users', id]))?.level).toBe(1));
  await page.reload();
  await button(page, 'Start a new game').waitFor();
  await page.reload();
  await button(page, 'New game').waitFor();
});
