import { afterAll, beforeAll, expect, it } from 'vitest';
import { type ModulePage, openModulePage } from './support/modulePage';

let browser: ModulePage;
beforeAll(async () => {
  browser = await openModulePage('/e2e/kit/pages.tsx');
});
afterAll(() => browser?.close());

it('keeps the veil of a wait, and follows no swipe below, while the next page slides over it', async () => {
  const { page } = browser;
  const seen = page.evaluate(
    () =>
      new Promise((resolve) => {
        const look = () => {
          if (document.querySelectorAll('main').length < 2) return;
          document.querySelector('button')!.dispatchEvent(new TouchEvent('touchmove', { bubbles: true }));
          const isVeiled = document.querySelector('[role="dialog"]:not([data-leaving])') !== null;
          resolve({ isVeiled, title: document.title });
        };
        new MutationObserver(look).observe(document.body, { childList: true, subtree: true });
      }),
  );
  await page.getByRole('button', { name: 'Open' }).click();
  expect(await seen).toEqual({ isVeiled: true, title: '' });
});
