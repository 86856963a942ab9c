import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { type ModulePage, openModulePage } from './support/modulePage';

let browser: ModulePage;
let page: Page;
beforeAll(async () => {
  browser = await openModulePage('/e2e/board/boardPage.tsx');
  page = browser.page;
  await page.emulateMedia({ reducedMotion: 'reduce' });
});
afterAll(() => browser?.close());
beforeEach(() => page.evaluate("deal('CAT', 'TACXYZQQQQQQ')"));

const letter = (name: string) => page.getByRole('button', { name: `Letter ${name}`, exact: true }).first();
const placed = (name: string) => page.getByRole('button', { name, exact: true });
const board = () => page.evaluate<string>("[answer(), pool()].join(' ')");

/** Drags a tile to the middle of another element. */
async function drag(tile: ReturnType<typeof letter>, to: ReturnType<typeof letter>): Promise<void> {
  const [from, target] = [await tile.boundingBox(), await to.boundingBox()];
  if (!from || !target) throw new Error('There is nothing to drag');
  await page.mouse.move(from.x + from.width / 2, from.y + from.height / 2);
  await page.mouse.down();
  await page.mouse.move(target.x + target.width / 2, target.y + target.height / 2, { steps: 3 });
  await page.mouse.up();
}

it('places tapped letters, returns them to the pool, and celebrates the word', async () => {
  await letter('C').click();
  await letter('A').click();
  // On a touch screen the click follows when the letter has already started to move back.
  await placed('A in place 2').tap();
  expect(await board()).toBe('C.. TA.XYZQQQQQQ');
  await letter('A').press('Enter');
  await letter('T').click();
  // Letters of a solved word can't be removed.
  await page
    .getByRole('button', { name: /in place/ })
    .first()
    .waitFor({ state: 'detached' });
  expect(await board()).toBe('CAT ...XYZQQQQQQ');
});

it('accepts dragged letters only in free places', async () => {
  await letter('T').click();
  await drag(letter('A'), placed('T in place 1'));
  expect(await board()).toBe('A.. .TCXYZQQQQQQ');
  await drag(letter('C'), letter('X'));
  expect(await board()).toBe('A.. .TCXYZQQQQQQ');
  await page.evaluate('reveal(0)');
  await drag(letter('T'), placed('C in place 1'));
  await drag(placed('C in place 1'), letter('X'));
  expect(await board()).toBe('C.. AT.XYZQQQQQQ');
});

it('takes a slipped tap for a tap, and a letter dropped beside a place into the closest one', async () => {
  const { mouse } = page;
  const middleOf = async (tile: ReturnType<typeof letter>) => {
    const { x, y, width, height } = (await tile.boundingBox())!;
    return { x: x + width / 2, y: y + height / 2, width };
  };
  const slipped = await middleOf(letter('T'));
  await mouse.move(slipped.x, slipped.y);
  // Sent at once, or it would take too long for a tap on a busy machine.
  await Promise.all([mouse.down(), mouse.move(slipped.x + 12, slipped.y), mouse.up()]);
  expect(await board()).toBe('T.. .ACXYZQQQQQQ');

  const [tile, first] = [await middleOf(letter('A')), await middleOf(placed('T in place 1'))];
  await mouse.move(tile.x, tile.y);
  await mouse.down();
  // Above the third place.
  await mouse.move(first.x + 2 * first.width, first.y - 0.8 * first.width, { steps: 3 });
  await mouse.up();
  expect(await board()).toBe('T.A ..CXYZQQQQQQ');
});

it('a letter that moves back to the pool doesn’t catch taps on the letters below it', async () => {
  await page.emulateMedia({ reducedMotion: 'no-preference' });
  await page.evaluate("deal('FADE', 'ABCDEFGHIJKL')");
  await letter('L').click();
  await placed('L in place 1').evaluate(async (tile: HTMLElement) => {
    tile.click();
    await new Promise(requestAnimationFrame);
    // Stops the letter halfway.
    for (const animation of document.getAnimations()) {
      animation.pause();
      animation.currentTime = 130;
    }
  });
  const flying = (await letter('L').boundingBox())!;
  await page.touchscreen.tap(flying.x + flying.width / 2, flying.y + flying.height / 2);
  expect(await page.evaluate('answer()')).toMatch(/^[A-K]/);
});
