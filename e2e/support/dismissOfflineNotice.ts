import type { Page } from 'playwright-core';

/**
 * The game may notice sooner or later that the connection is down, and says so above everything. Returns how often the
 * notice was closed.
 */
export async function dismissOfflineNotice(page: Page): Promise<() => number> {
  let times = 0;
  const notice = page.getByRole('dialog', { name: 'No Internet' });
  await page.addLocatorHandler(notice, async () => {
    times += 1;
    // It leaves by itself when the connection is back.
    await notice
      .getByRole('button', { name: 'Try Again' })
      .click({ timeout: 2000 })
      .catch(() => {});
  });
  return () => times;
}
