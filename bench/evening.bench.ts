import type { Page } from 'playwright-core';
import { type OpenGame, openGame } from '../e2e/support/openGame';
import { type GuestPlayer, newGuest, pickWord, sketch, startGameWith } from '../e2e/support/players';
import { button, fastForwardUntil, solve } from '../e2e/support/turns';
import { readDrawingLibrary } from '../server/content/drawingLibrary';
import { robotGamePlay } from '../server/robots/robotGamePlay';
import { robotList } from '../server/robots/robotList';
import { readGameDrawingMap } from '../src/records/DrawingData';
import type { Report } from './run';

/** Each brings the player's drawing and the opponent's: 4 and 40 turns. */
const [first, last] = [2, 20];
const maxGrowth = 1024;
/** Browsers turn what runs often into machine code: some 2 MB in an evening, which isn't the game's to keep or drop. */
const withoutMachineCode = ['--js-flags=--jitless'];

/** An evening of play, with somebody who answers at once, leaves nothing behind in memory. */
export async function run(report: Report): Promise<void> {
  const house = robotGamePlay({ drawings: readDrawingLibrary(), pace: 0 });
  const game = await openGame([house], withoutMachineCode);
  try {
    const ada = await newGuest(game);
    const { page } = ada;
    // A timer that runs already would never hear of its end.
    await page.waitForTimeout(3000);
    await page.clock.install();
    const { id, displayName } = robotList[0]!;
    // The search knows names without their spaces.
    await startGameWith(ada, { id, name: displayName.split(' ')[0]!, page });
    let early = 0;
    for (let round = 1; round <= last; round++) {
      await send(ada);
      if (round === first + 1) early = await heap(page);
      await page.getByRole('listitem').getByText('Your turn to guess').click();
      await (await fastForwardUntil(button(page, 'Skip Now'))).click();
      await (await fastForwardUntil(button(page, /^GUESS( NOW)?$/))).click();
      await fastForwardUntil(page.getByText('You are guessing'));
      await page.clock.runFor(3000);
      await solve(page, wordFrom(game, id));
      await (await fastForwardUntil(button(page, 'DRAW'))).click();
    }
    await send(ada);
    const growth = Math.round((await heap(page)) - early);
    report(`heap after ${2 * last} turns, beside the fifth`, `${growth} KB`, '< 1 MB', growth < maxGrowth);
  } finally {
    await game.close();
  }
}

/** What this player has drawn last: the clock of the page has run ahead of theirs. */
function wordFrom(game: OpenGame, playerId: string): string {
  const drawings = game
    .documents((documents) => documents.query({ collection: ['drawings_v3'] }))
    .map(({ data }) => readGameDrawingMap(data))
    .filter((drawing) => drawing.playerId === playerId)
    .sort((one, other) => other.meta.createdAt.compare(one.meta.createdAt));
  return drawings[0]!.meta.word.word;
}

/** From the words on offer to home. */
async function send(artist: GuestPlayer): Promise<void> {
  const { page } = artist;
  await pickWord(artist, 'Easy');
  await page.clock.runFor(2000);
  await sketch(artist);
  await button(page, 'SEND').click();
  await page.getByText('Your drawing was sent to').waitFor({ state: 'attached' });
  await (await fastForwardUntil(button(page, 'OKAY'))).click();
  await button(page, 'New game').waitFor();
}

/** In kilobytes, without what nobody uses any more. */
async function heap(page: Page): Promise<number> {
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('HeapProfiler.collectGarbage');
  const { usedSize } = await devTools.send('Runtime.getHeapUsage');
  await devTools.detach();
  return usedSize / 1024;
}
