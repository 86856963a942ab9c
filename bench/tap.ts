import type { Locator, Page } from 'playwright-core';

/** A fixed position to press, since looking for an element during the measurement would slow down the page. */
export interface Point {
  readonly x: number;
  readonly y: number;
}

export async function middleOf(element: Locator): Promise<Point> {
  const { x, y, width, height } = (await element.boundingBox())!;
  return { x: x + width / 2, y: y + height / 2 };
}

export async function tap(page: Page, { x, y }: Point): Promise<void> {
  await page.mouse.move(x, y);
  await page.waitForTimeout(60);
  // As long as a finger touches the screen.
  await page.mouse.click(x, y, { delay: 80 });
}
