import { afterAll, beforeAll, expect, it } from 'vitest';
import { type ModulePage, openModulePage } from './support/modulePage';

let browser: ModulePage;
beforeAll(async () => {
  browser = await openModulePage('/e2e/kit/pages.tsx');
});
afterAll(() => browser?.close());

it('keeps the veil of a wait while the next page slides over it', async () => {
  const { page } = browser;
  const isVeiled = page.evaluate(
    () =>
      new Promise((resolve) => {
        const look = () => {
          if (document.querySelectorAll('main').length < 2) return;
          resolve(document.querySelector('[role="dialog"]:not([data-leaving])') !== null);
        };
        new MutationObserver(look).observe(document.body, { childList: true, subtree: true });
      }),
  );
  await page.getByRole('button', { name: 'Open' }).click();
  expect(await isVeiled).toBe(true);
});
