import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { type ModulePage, openModulePage } from './support/modulePage';

let browser: ModulePage;
let page: Page;
beforeAll(async () => {
  browser = await openModulePage('/e2e/kit/kitPage.tsx', 'on purpose');
  page = browser.page;
});
afterAll(() => browser?.close());

const button = (name: string): Locator => page.getByRole('button', { name, exact: true });
const log = () => page.evaluate<string[]>('log.slice()');
/** Waits long enough for any late or repeated effect of a tap. */
const settled = () => page.waitForTimeout(450);
const logs = async (entries: readonly string[]) => {
  await expect.poll(log).toEqual(entries);
  await settled();
  expect(await log()).toEqual(entries);
};

beforeEach(() => page.evaluate('log.length = 0'));

it('acts once for a double tap unless it is instant, never when disabled, and again after a failure', async () => {
  await button('Undo').dblclick();
  await button('Count').dblclick();
  await button('Disabled').dispatchEvent('click');
  // A slow press at the edge, from which the button shrinks away.
  await button('Fail').click({ position: { x: 1, y: 1 }, delay: 200 });
  await logs(['undo', 'undo', 'count', 'failed']);
  await button('Fail').click();
  await logs(['undo', 'undo', 'count', 'failed', 'failed']);
});

it('shrinks a name until it fits, also on a card that is still growing', async () => {
  const cards = page.locator('li', { hasText: 'Player 1' });
  await expect.poll(() => cards.locator('[style*="font-size"]').count()).toBe(9);
  const free = await cards.evaluateAll((all) => {
    const list = all[0]!.parentElement!;
    list.style.scale = '1';
    const room = all.map((card) => {
      const name = card.querySelector('span span')!;
      return card.getBoundingClientRect().width - name.getBoundingClientRect().width;
    });
    list.style.scale = '0';
    return room;
  });
  expect(Math.min(...free)).toBeGreaterThanOrEqual(0);
});

it('takes a held key for one tap', async () => {
  await button('Count').focus();
  await page.keyboard.down('Enter');
  await logs(['count']);
  await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  await logs(['count']);
});

it('takes touches for taps of which browsers make no click', async () => {
  const { x, y } = (await button('Count').boundingBox())!;
  const place = { x: x + 9, y: y + 9 };
  const session = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...fingers: { x: number; y: number }[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: fingers.map((at, id) => ({ ...at, id })) });

  // Beside another finger.
  const other = { x: 380, y: 800 };
  await touch('touchStart', other);
  await touch('touchStart', other, place);
  await touch('touchEnd', other);
  await touch('touchEnd');
  await logs(['count']);

  // After a slip. Of the shorter one, this browser makes a click itself.
  const slip = async (from: { x: number; y: number }, way: number, time = 0) => {
    await touch('touchStart', from);
    await touch('touchMove', { ...from, x: from.x + way });
    await page.waitForTimeout(time);
    await touch('touchEnd');
  };
  await slip(place, 17, 600);
  await logs(['count', 'count']);
  await slip(place, 10);
  await logs(['count', 'count', 'count']);
  const sound = page.getByRole('switch');
  const { x: left, y: top } = (await sound.boundingBox())!;
  await slip({ x: left + 9, y: top + 9 }, 17);
  await expect.poll(() => sound.isChecked()).toBe(true);

  // After half a second, when Android asks for a menu.
  await page.evaluate(`addEventListener('click', (event) => event.isTrusted && event.stopPropagation(), {
    capture: true,
    once: true,
  })`);
  await touch('touchStart', place);
  await button('Count').evaluate((element) =>
    element.dispatchEvent(new PointerEvent('contextmenu', { bubbles: true, pointerType: 'touch' })),
  );
  await touch('touchEnd');
  await logs(['count', 'count', 'count', 'count']);
  const opensMenu = await page.evaluate(() =>
    document.body.dispatchEvent(new PointerEvent('contextmenu', { cancelable: true, pointerType: 'touch' })),
  );
  expect(opensMenu).toBe(false);
});

it('closes a popup before its action, or leaves it open if asked to', async () => {
  await button('Ask').click();
  await button('Leave').click();
  await logs(['leave']);
  await button('Stay').click();
  await logs(['leave', 'stay']);
  await page.getByRole('dialog').waitFor({ state: 'detached' });
});

it('does nothing for a tap on a popup that the player closes before the button has acted', async () => {
  await button('Ask').click();
  await button('Leave').click({ trial: true });
  await button('Leave').evaluate((element: HTMLElement) => {
    element.click();
    element.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  });
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await logs([]);
});

it('doesn’t take a touch for a tap on a popup that has opened under the finger', async () => {
  const session = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints });
  await button('Ask').click();
  await button('Stay').click({ trial: true });
  const { x, y } = (await button('Stay').boundingBox())!;
  await button('Stay').click();
  await logs(['stay']);

  await touch('touchStart', { x: x + 9, y: y + 9 });
  await button('Ask').dispatchEvent('click');
  await button('Stay').click({ trial: true });
  await touch('touchEnd');
  await logs(['stay']);
  await button('Stay').click();
  await logs(['stay', 'stay']);
});

it('keeps the button of a popup on the screen if the title has a very long word', async () => {
  await button('Block').click();
  const { x, width } = (await button('Yes').boundingBox())!;
  expect(x + width).toBeLessThan(await page.evaluate('innerWidth'));
  await button('Yes').click();
  await logs(['blocked']);
});

it('keeps the focus in a popup that is labelled by its title, and returns the focus afterwards', async () => {
  const focus = page.locator(':focus');
  const ask = await button('Ask').elementHandle();
  await button('Ask').press('Enter');
  await expect.poll(() => focus.getAttribute('aria-label')).toBe('Leave?');
  // On a slow phone, a key can press the button again before the popup has the focus.
  await ask!.evaluate((element) => (element as HTMLElement).click());
  await settled();
  expect(await page.getByRole('dialog').count()).toBe(1);
  // The page below comes before the popup in the tab order, but can't be reached.
  await page.keyboard.press('Shift+Tab');
  await expect.poll(() => focus.getAttribute('aria-label')).toBe('Leave?');
  await page.keyboard.press('Tab');
  expect(await focus.textContent()).toBe('Leave');
  await page.keyboard.press('Escape');
  await expect.poll(() => focus.textContent()).toBe('Ask');
});

it('switches tabs by keys, and names what they show', async () => {
  const focus = page.locator(':focus');
  await page.getByRole('tab', { name: 'Inkford' }).focus();
  for (const [key, town] of [
    ['ArrowLeft', 'Brushby'],
    ['ArrowRight', 'Inkford'],
    ['ArrowRight', 'Penton'],
    ['End', 'Brushby'],
    ['Home', 'Inkford'],
  ] as const) {
    await page.keyboard.press(key);
    await page.getByRole('tabpanel', { name: town }).waitFor();
    expect(await focus.textContent()).toBe(town);
  }
  // The other tabs are no stops of their own.
  await page.keyboard.press('Shift+Tab');
  expect(await focus.textContent()).toBe('Tell');
});

it('returns the value with which a sheet was closed, and undefined if it was dismissed', async () => {
  await button('Choose').click();
  await button('Red').click();
  await logs(['chose red']);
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

it('dismisses a toast when it is touched', async () => {
  await page.getByText('two', { exact: true }).waitFor({ state: 'detached' });
  await button('Tell').click();
  const place = await page.getByText('one', { exact: true }).boundingBox();
  await page.mouse.click(place!.x + 5, place!.y + 5);
  await page.getByText('two', { exact: true }).waitFor({ timeout: 2000 });
});

it('goes back once for each swipe, and not for a stroke on the board', async () => {
  const swipe = async (over: Locator, from: number, to: number) => {
    const y = ((await over.boundingBox())?.y ?? 0) + 20;
    await page.mouse.move(from, y);
    await page.mouse.down();
    await page.mouse.move(to, y, { steps: 3 });
    await page.mouse.up();
  };
  const room = page.getByText('Free room');
  await swipe(room, 20, 320);
  await expect.poll(log).toEqual(['back']);
  await swipe(room, 320, 20);
  await swipe(page.getByLabel('Board'), 20, 280);
  expect(await log()).toEqual(['back']);
});

it('doesn’t end new confetti when old confetti is ended again', async () => {
  const confetti = page.locator('body > canvas');
  await page.evaluate(`
    endOld = startConfetti(9000, 'corners', document.body);
    endOld();
    endNew = startConfetti(9000, 'corners', document.body);
    endOld();
  `);
  expect(await confetti.count()).toBe(1);
  await page.evaluate('endNew()');
  expect(await confetti.count()).toBe(0);
});
