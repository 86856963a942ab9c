import { openGame } from '../e2e/support/openGame';
import { newGuest } from '../e2e/support/players';
import { Timestamp } from '../src/backend/Timestamp';
import { sentDrawing } from '../src/data/games/turnRules';
import { gameDataToJson, newGameData } from '../src/records/GameData';
import { newUserData, userDataToJson } from '../src/records/UserData';
import type { Report } from './run';
import { watchFrames } from './watchFrames';

const games = 500;
const visits = 5;
const slowFrame = 34;
const maxHold = 100;

/** Measures how soon home with many games shows on a slow phone, how long it is held up, and how smoothly it scrolls. */
export async function run(report: Report): Promise<void> {
  const game = await openGame();
  try {
    const { id, page } = await newGuest(game);
    game.documents((documents) => {
      for (let number = 0; number < games; number++) {
        const other = `player${number}`;
        documents.set(['users', other], userDataToJson(newUserData('', other, other, undefined)));
        const time = Timestamp.fromMillis(Date.now() - number * 3_600_000);
        // In the first game the player has yet to choose a word. Leaving that page builds home anew.
        const created = number === 0 ? newGameData(id, other, 'friends') : newGameData(other, id, 'friends');
        const stored = number === 0 ? created : sentDrawing(created, other, 'none', time)!;
        documents.set(['games_v1', created.id], gameDataToJson(stored));
      }
    });
    const rows = page.getByRole('listitem');
    await rows.first().waitFor();
    const longestFrame = await watchFrames(page);

    const times: number[] = [];
    const holds: number[] = [];
    for (let visit = 0; visit < visits; visit++) {
      await rows.getByText('Your turn to draw').click();
      await page.getByText('Choose a Word to Draw').waitFor();
      await page.waitForTimeout(500);
      await longestFrame();
      times.push(
        await page.evaluate(async () => {
          const start = performance.now();
          document.querySelector<HTMLElement>('[data-route="/wordSelection"] [aria-label="Back"]')?.click();
          while (document.querySelector('[data-route="/wordSelection"]:not([aria-hidden])'))
            await new Promise(requestAnimationFrame);
          while (!document.querySelector('[data-route="/home"]:not([aria-hidden]) li'))
            await new Promise(requestAnimationFrame);
          return performance.now() - start;
        }),
      );
      await page.waitForTimeout(1000);
      holds.push(await longestFrame());
    }
    const session = await page.context().newCDPSession(page);
    await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    const frames = await page.evaluate(async () => {
      const list = document.querySelector('[data-route="/home"] li');
      let scroller = list?.parentElement;
      while (scroller && scroller.scrollHeight <= scroller.clientHeight + 1000)
        scroller = scroller.parentElement;
      const times: number[] = [];
      let last = performance.now();
      let top = 0;
      while (scroller && times.length < 240) {
        top += 25;
        scroller.scrollTop = top;
        await new Promise(requestAnimationFrame);
        const now = performance.now();
        times.push(now - last);
        last = now;
      }
      return times;
    });
    const [median, hold] = [times, holds].map(
      (values) => values.sort((a, b) => a - b)[Math.floor(visits / 2)] as number,
    ) as [number, number];
    report(
      `home with ${games} games, slowed 4 times`,
      `${median.toFixed(0)} ms`,
      '≤ 1000 ms',
      median <= 1000,
    );
    report(
      'longest frame while it appears, slowed 4 times',
      `${hold.toFixed(0)} ms`,
      `≤ ${maxHold} ms`,
      hold <= maxHold,
    );
    const late = frames.filter((time) => time > slowFrame).length / frames.length;
    report(
      'late frames while it scrolls',
      `${(100 * late).toFixed(0)} %`,
      '≤ 5 %',
      frames.length > 0 && late <= 0.05,
    );
  } finally {
    await game.close();
  }
}
