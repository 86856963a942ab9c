import { openGame } from '../e2e/support/openGame';
import { newGuest } from '../e2e/support/players';
import { Timestamp } from '../src/backend/Timestamp';
import { sentDrawing } from '../src/data/games/turnRules';
import { chatMessageToJson } from '../src/records/ChatMessage';
import { gameDataToJson, newGameData } from '../src/records/GameData';
import type { Report } from './run';

const messages = 2000;
const words = 'Who would have thought that a whale with a hat is so hard to draw and to guess'.split(' ');

/**
 * Measures how soon a chat with many messages shows on a phone four times slower than this computer, and whether it
 * scrolls smoothly.
 */
export async function run(report: Report): Promise<void> {
  const game = await openGame();
  try {
    const { id, page } = await newGuest(game);
    const created = newGameData(id, 'other', 'friends');
    game.documents((documents) => {
      documents.set(
        ['games_v1', created.id],
        gameDataToJson(sentDrawing(created, id, 'none', Timestamp.now())!),
      );
      for (let number = 0; number < messages; number++) {
        const message = chatMessageToJson({
          type: 'text',
          senderId: number % 3 ? id : 'other',
          time: Timestamp.fromMillis(Date.now() - number * 600_000),
          text: `${number} ${words.slice(0, (number * 7) % words.length).join(' ')}`,
          ...(number % 5 === 0 && { replyToId: `m${number + 3}` }),
        });
        documents.set(['games_v1', created.id, 'chat', `m${number}`], message);
      }
    });
    const openList = () => page.getByRole('tab', { name: 'THEIR TURNS' }).click();
    await openList();
    await page.getByRole('listitem').getByText('Their turn').click();
    await page.waitForTimeout(3000);
    await page.getByRole('button', { name: 'Back' }).last().click();
    const session = await page.context().newCDPSession(page);
    await session.send('Emulation.setCPUThrottlingRate', { rate: 4 });
    await openList();
    await page.waitForTimeout(2000);
    const opened = await page.evaluate(async () => {
      const rows = [...document.querySelectorAll<HTMLElement>('li button')];
      const row = rows.find((button) => button.textContent.includes('Their turn'))!;
      const start = performance.now();
      row.click();
      while (performance.now() - start < 10_000) {
        if (document.querySelector('[role="log"] [data-index] time')) break;
        await new Promise(requestAnimationFrame);
      }
      return performance.now() - start;
    });
    report(
      `chat of ${messages} messages, slowed 4 times`,
      `${opened.toFixed(0)} ms`,
      '≤ 1000 ms',
      opened <= 1000,
    );

    // Moves the mouse pointer away: phones have none, and messages that pass below it would react.
    await page.mouse.move(0, 0);
    await page.waitForTimeout(2000);
    const { times, way } = await page.evaluate(async () => {
      const scroller = document.querySelector('[role="log"]')!;
      const times: number[] = [];
      let way = 0;
      let last = performance.now();
      while (times.length < 600) {
        scroller.scrollTop -= 25;
        way += 25;
        await new Promise(requestAnimationFrame);
        const now = performance.now();
        times.push(now - last);
        last = now;
      }
      return { times, way };
    });
    const late = times.filter((time) => time > 34).length / times.length;
    report(
      `late frames over ${way} px, slowed 4 times`,
      `${(100 * late).toFixed(1)} %`,
      '≤ 5 %',
      late <= 0.05,
    );
  } finally {
    await game.close();
  }
}
