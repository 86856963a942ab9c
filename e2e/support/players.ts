import type { BrowserContextOptions, Page } from 'playwright-core';
import { FtueStep } from '../../src/registry/contracts/FtueProgressService';
import type { OpenGame } from './openGame';

export interface GuestPlayer {
  readonly id: string;
  readonly name: string;
  readonly page: Page;
}

/** Waits until somebody has signed in on the page, and returns their id. */
export async function playerIdOf(page: Page): Promise<string> {
  const known = await page.waitForFunction(
    () => JSON.parse(localStorage.getItem('backend.session') ?? 'null')?.user.uid as string | undefined,
  );
  return (await known.jsonValue())!;
}

/**
 * Returns a guest at home who has finished the practice game and isn't asked for a name. Several can be created at
 * once with `Promise.all`.
 */
export async function newGuest(game: OpenGame, options?: BrowserContextOptions): Promise<GuestPlayer> {
  const page = await game.phone(options);
  await page.getByRole('button', { name: 'Play as Guest' }).click();
  const id = await playerIdOf(page);
  const profile = () => game.documents((documents) => documents.get(['users', id]));
  while (!profile()) await page.waitForTimeout(50);
  game.documents((documents) => documents.update(['users', id], [[['level'], 1]]));
  // Marks questions and introductions as done that home would otherwise show.
  await page.evaluate(() => {
    localStorage.setItem('CapacitorStorage.show_add_profile_details', 'false');
    localStorage.setItem('CapacitorStorage.groupUnlockShown', 'true');
    localStorage.setItem('CapacitorStorage.event_announcement', 'true');
    localStorage.setItem('CapacitorStorage._color_recommendation_ftue_shown', 'true');
  });
  await page.reload();
  await page.getByRole('button', { name: 'New game' }).waitFor();
  return { id, name: String(profile()!.name), page };
}

/** Loads the page again for a player who needs no more hints. */
export async function skipHints(page: Page): Promise<void> {
  // Not stored before the page is left: it may be about to store the hints that it has just shown.
  await page.addInitScript(
    (steps) => localStorage.setItem('CapacitorStorage._keyFtueSteps', JSON.stringify(steps)),
    Object.values(FtueStep),
  );
  await page.reload();
}

/** Goes from home to the choice of words for a drawing for this opponent. */
export async function startGameWith(player: GuestPlayer, opponent: GuestPlayer): Promise<void> {
  await findOpponent(player, opponent);
  await player.page.getByText('Choose a Word to Draw').waitFor();
}

/** Goes from home to the game with this player, at whatever comes next in it. */
export async function findOpponent({ page }: GuestPlayer, opponent: GuestPlayer): Promise<void> {
  await page.getByRole('button', { name: 'New game' }).click();
  await page.getByRole('searchbox', { name: 'Search Friends' }).fill(opponent.name);
  await page
    .locator('section', { hasText: 'SEARCH RESULT' })
    .getByRole('button')
    .filter({ hasText: new RegExp(opponent.name, 'i') })
    .click();
}

export type Difficulty = 'Easy' | 'Medium' | 'Hard';

/** Picks a word. A card with the word covers the board for two seconds. */
export async function pickWord({ page }: GuestPlayer, difficulty: Difficulty): Promise<void> {
  await page.getByRole('button', { name: new RegExp(`^${difficulty}`) }).click();
  await page.getByText('You are drawing').waitFor();
}

/** Picks a word and draws something on the board. */
export async function draw(player: GuestPlayer, difficulty: Difficulty): Promise<void> {
  await pickWord(player, difficulty);
  await sketch(player);
}

export async function sketch({ page }: GuestPlayer, route = '/draw'): Promise<void> {
  const board = page.locator(`[data-route="${route}"]`).getByLabel('Drawing canvas');
  await page.getByText('You are drawing').waitFor({ state: 'detached' });
  // Waits until the page has stopped moving.
  await board.click({ trial: true });
  const box = (await board.boundingBox())!;
  for (const from of [0.25, 0.5, 0.75]) {
    await page.mouse.move(box.x + box.width * from, box.y + box.height * 0.3);
    await page.mouse.down();
    for (let step = 1; step <= 10; step++) {
      const x = from + Math.sin(step / 2) / 12;
      await page.mouse.move(box.x + box.width * x, box.y + box.height * (0.3 + step / 25));
    }
    await page.mouse.up();
  }
}
