import { afterAll, beforeAll, expect, it } from 'vitest';
import { type ModulePage, openModulePage } from './drawing/modulePage';

let browser: ModulePage;
beforeAll(async () => {
  browser = await openModulePage('/e2e/drawing/drawingPage.ts');
});
afterAll(() => browser?.close());

it('shows the same drawing on the canvas, in the replay and in the picture', async () => {
  for (let seed = 1; seed <= 12; seed++) {
    const result = await browser.page.evaluate(`compare(${seed})`);
    expect(result, `session ${seed}`).toMatchObject({ ended: true, replay: 0, pictureSize: [512, 531] });
    const { picture, ink } = result as { picture: number; ink: number };
    expect(picture, `picture of session ${seed}`).toBeLessThan(1);
    expect(ink, `session ${seed} left nothing to compare`).toBeGreaterThan(5);
  }
});
