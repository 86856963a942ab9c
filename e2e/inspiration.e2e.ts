import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { readGameDrawingMap } from '../src/records/DrawingData';
import { type OpenGame, openGame } from './support/openGame';
import { newGuest, pickWord, startGameWith } from './support/players';
import { button, restingBox } from './support/turns';

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
});
afterAll(() => game?.close());

/** Draws or drags along positions on the board, where 1 is its full width or height. */
async function along(page: Page, ...places: readonly (readonly [x: number, y: number])[]): Promise<void> {
  const board = page.locator('[data-route="/draw"] canvas').last();
  const { x, y, width, height } = await restingBox(board);
  for (const [index, [across, down]] of places.entries()) {
    await page.mouse.move(x + across * width, y + down * height, { steps: 5 });
    if (index === 0) await page.mouse.down();
  }
  await page.mouse.up();
}

it('lets a player trace a picture; only the strokes are part of the drawing', async () => {
  const [artist, opponent] = await Promise.all([newGuest(game), newGuest(game)]);
  const { id, page } = artist;
  game.documents((documents) => documents.update(['users', id], [[['stats', 'drawings'], 3]]));
  await page.reload();
  await startGameWith(artist, opponent);
  await pickWord(artist, 'Easy');
  await page.getByText('You are drawing').waitFor({ state: 'detached' });
  await along(page, [0.1, 0.9], [0.9, 0.9]);

  await button(page, 'Inspiration').click();
  await button(page, 'EXPLORE').click();
  await button(page, 'Search').click();
  await page.getByRole('searchbox').fill('xyzzy');
  await page.getByText('No Results Found!').waitFor();
  // The phone's Back button returns from the search to the store, not to the drawing.
  await page.evaluate(() => history.back());
  await button(page, 'Search').click();
  await page.getByRole('searchbox').fill('dinosaurs');
  await button(page, /dinosaur/)
    .first()
    .click();
  await button(page, 'ADD').click();

  const picture = page.getByAltText('dinosaur, to be traced');
  await picture.waitFor();
  const before = await restingBox(picture);
  await page.evaluate(() => {
    const { clearRect } = CanvasRenderingContext2D.prototype;
    Object.assign(window, { repaints: 0 });
    CanvasRenderingContext2D.prototype.clearRect = function (...box) {
      (window as unknown as { repaints: number }).repaints += 1;
      clearRect.apply(this, box);
    };
  });
  await along(page, [0.5, 0.5], [0.4, 0.4]);
  await expect.poll(async () => (await picture.boundingBox())!.x).toBeLessThan(before.x - 20);
  expect(await page.evaluate('repaints')).toBe(0);

  await button(page, 'CONTINUE').click();
  await button(page, 'APPLY').waitFor();
  await along(page, [0.3, 0.3], [0.5, 0.3], [0.5, 0.5]);
  await button(page, 'APPLY').click();
  await picture.waitFor({ state: 'detached' });
  await button(page, 'SEND').click();
  await page.getByText('Your drawing was sent to').waitFor({ state: 'attached' });

  const [stored] = game.documents((documents) => documents.query({ collection: ['drawings_v3'] }));
  const { commands } = readGameDrawingMap(stored!.data);
  expect(commands.filter(({ type }) => type === 'penDown')).toHaveLength(2);
  expect(JSON.stringify(stored)).not.toContain('dinosaur');
});
