import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { type ModulePage, openModulePage } from './support/modulePage';

let browser: ModulePage;
let page: Page;
beforeAll(async () => {
  browser = await openModulePage('/e2e/kit/kitPage.tsx');
  page = browser.page;
});
afterAll(() => browser?.close());

const button = (name: string): Locator => page.getByRole('button', { name, exact: true });
const log = () => page.evaluate<string[]>('log.slice()');
/** Whatever a tap does too much or too late happens within this time. */
const settled = () => page.waitForTimeout(450);
const logs = async (entries: readonly string[]) => {
  await settled();
  await expect.poll(log).toEqual(entries);
};

beforeEach(() => page.evaluate('log.length = 0'));

it('acts once for a double tap, never when disabled, and again after a failure', async () => {
  await button('Count').dblclick();
  await button('Disabled').dispatchEvent('click');
  await button('Fail').click();
  await settled();
  await button('Fail').click();
  await logs(['count', 'failed', 'failed']);
});

it('closes a popup before its action, or leaves it open when told', async () => {
  await button('Ask').click();
  await button('Leave').click();
  await settled();
  await button('Stay').click();
  await logs(['leave', 'stay']);
  expect(await page.getByRole('dialog').count()).toBe(0);
});

it('keeps keys in a popup that is announced by its title, and gives the focus back', async () => {
  const focus = page.locator(':focus');
  await button('Ask').press('Enter');
  await expect.poll(() => focus.getAttribute('aria-label')).toBe('Leave?');
  // What lies below comes before it, and is out of reach.
  await page.keyboard.press('Shift+Tab');
  await expect.poll(() => focus.getAttribute('aria-label')).toBe('Leave?');
  await page.keyboard.press('Tab');
  expect(await focus.textContent()).toBe('Leave');
  await page.keyboard.press('Escape');
  await expect.poll(() => focus.textContent()).toBe('Ask');
});

it('answers what a sheet was closed with, and nothing when it was dismissed', async () => {
  await button('Choose').click();
  await button('Red').click();
  await settled();
  await button('Choose').click();
  await button('Close').click();
  await logs(['chose red', 'chose undefined']);
});

it('shows toasts one after the other', async () => {
  await button('Tell').click();
  await page.getByText('one', { exact: true }).waitFor();
  expect(await page.getByText('two', { exact: true }).count()).toBe(0);
  await page.getByText('two', { exact: true }).waitFor();
  expect(await page.getByText('one', { exact: true }).count()).toBe(0);
});

it('sends a toast away at a touch', async () => {
  await page.getByText('two', { exact: true }).waitFor({ state: 'detached' });
  await button('Tell').click();
  const place = await page.getByText('one', { exact: true }).boundingBox();
  await page.mouse.click(place!.x + 5, place!.y + 5);
  await page.getByText('two', { exact: true }).waitFor({ timeout: 2000 });
});

it('takes one swipe for one back action, and a stroke on the board for none', async () => {
  const swipe = async (over: Locator, from: number, to: number) => {
    const y = ((await over.boundingBox())?.y ?? 0) + 20;
    await page.mouse.move(from, y);
    await page.mouse.down();
    await page.mouse.move(to, y, { steps: 3 });
    await page.mouse.up();
  };
  const room = page.getByText('Free room');
  await swipe(room, 20, 320);
  expect(await log()).toEqual(['back']);
  await swipe(room, 320, 20);
  await swipe(page.getByLabel('Board'), 20, 280);
  expect(await log()).toEqual(['back']);
});
