import type { Page } from 'playwright-core';
import { type OpenGame, openGame } from '../e2e/support/openGame';
import { draw, newGuest, startGameWith } from '../e2e/support/players';
import type { Report } from './run';
import { middleOf, tap } from './tap';
import { reportFrame, watchFrames } from './watchFrames';

const rounds = 3;

/** Measures the time from the tap on SEND until the drawing is sent, and from there until the other player has it. */
export async function run(report: Report): Promise<void> {
  const game = await openGame();
  const sending: number[] = [];
  const arriving: number[] = [];
  const frames: number[] = [];
  try {
    const artist = await newGuest(game);
    for (let round = 0; round < rounds; round++) {
      const guesser = await newGuest(game);
      await startGameWith(artist, guesser);
      await draw(artist, 'Easy');
      for (const { page } of [artist, guesser]) {
        const devTools = await page.context().newCDPSession(page);
        await devTools.send('Emulation.setCPUThrottlingRate', { rate: 4 });
      }
      const sent = momentOf(artist.page, 'Your drawing was sent to');
      const arrived = momentOf(guesser.page, 'Your turn to guess');
      const tapped = artist.page.evaluate(
        () =>
          new Promise<number>((tap) => addEventListener('pointerup', () => tap(Date.now()), { once: true })),
      );
      await artist.page.getByRole('button', { name: 'SEND' }).click();
      sending.push((await sent) - (await tapped));
      arriving.push(Math.max(0, (await arrived) - (await sent)));
      await artist.page.reload();
      await guesser.page.context().close();
      frames.push(await frameAfterSending(game));
    }
  } finally {
    await game.close();
  }
  const median = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(rounds / 2)]!;
  const [toSend, toArrive] = [median(sending), median(arriving)];
  report('from the tap on SEND until the drawing is sent', `${toSend} ms`, 'under 1500 ms', toSend < 1500);
  report('from there into the list of the opponent', `${toArrive} ms`, 'under 300 ms', toArrive < 300);
  reportFrame(report, 'what follows a sent drawing', Math.min(...frames));
}

async function frameAfterSending(game: OpenGame): Promise<number> {
  const [artist, guesser] = await Promise.all([newGuest(game), newGuest(game)]);
  await startGameWith(artist, guesser);
  await draw(artist, 'Easy');
  const { page } = artist;
  await page.waitForTimeout(2000);
  const send = await middleOf(page.getByRole('button', { name: 'SEND' }));
  const longest = await watchFrames(page);
  await tap(page, send);
  await page.waitForTimeout(10_000);
  const frame = await longest();
  for (const player of [artist, guesser]) await player.page.context().close();
  return frame;
}

/** Returns the computer's time at which the text shows on the page. */
function momentOf(page: Page, text: string): Promise<number> {
  return page.evaluate(
    (wanted) =>
      new Promise<number>((resolve) => {
        const timer = setInterval(() => {
          if (!document.body.textContent?.includes(wanted)) return;
          clearInterval(timer);
          resolve(Date.now());
        }, 5);
      }),
    text,
  );
}
