import type { Page } from 'playwright-core';

/**
 * Closes the notice that the connection is lost, which can cover the page at any time while offline. Returns a
 * function that tells how often it was closed.
 */
export async function dismissOfflineNotice(page: Page): Promise<() => number> {
  let times = 0;
  const notice = page.getByRole('dialog', { name: 'No Internet' });
  await page.addLocatorHandler(notice, async () => {
    times += 1;
    // The notice may already have closed by itself, if the connection is back.
    await notice
      .getByRole('button', { name: 'Try Again' })
      .click({ timeout: 2000 })
      .catch(() => {});
  });
  return () => times;
}
