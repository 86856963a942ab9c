import type { Page } from 'playwright-core';

export const lostLineNotice = (page: Page) => page.getByRole('dialog', { name: 'No Internet' });

/** The game may notice sooner or later that the line is down, and says so above everything. */
export async function dismissLostLine(page: Page): Promise<void> {
  const notice = lostLineNotice(page);
  await page.addLocatorHandler(notice, () => notice.getByRole('button', { name: 'Try Again' }).click());
}
