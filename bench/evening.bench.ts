import type { Page } from 'playwright-core';
import { type OpenGame, openGame } from '../e2e/support/openGame';
import { type GuestPlayer, newGuest, pickWord, sketch, startGameWith } from '../e2e/support/players';
import { button, fastForwardUntil, solve, takeClock } from '../e2e/support/turns';
import { robotGamePlay } from '../server/robots/robotGamePlay';
import { robotHousehold } from '../server/robots/robotHousehold';
import { robotList } from '../server/robots/robotList';
import { readGameDrawingMap } from '../src/records/DrawingData';
import type { Report } from './run';

/** Rounds whose memory is compared. Each round has one drawing by each player, so these are 4 and 40 turns. */
const [first, last] = [2, 20];
const maxGrowth = 1024;
/**
 * Without this, the browser compiles frequently used code: some 2 MB in an evening, which the game can't influence.
 */
const withoutMachineCode = ['--js-flags=--jitless'];

/** Checks that an evening of play against an opponent who responds at once doesn't leak memory. */
export async function run(report: Report): Promise<void> {
  const robots = robotGamePlay({ pace: 0 });
  const game = await openGame([robotHousehold, robots], withoutMachineCode);
  try {
    const ada = await newGuest(game);
    const { page } = ada;
    await takeClock(page);
    const { id, displayName } = robotList[0]!;
    // The search only knows names without spaces.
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

/** Returns the word that the player has drawn last, in the order in which the backend stored the drawings. */
function wordFrom(game: OpenGame, playerId: string): string {
  const [last] = game
    .documents((documents) => documents.query({ collection: ['drawings_v3'] }))
    .sort((one, other) => other.version - one.version)
    .map(({ data }) => readGameDrawingMap(data))
    .filter((drawing) => drawing.playerId === playerId);
  return last!.meta.word.word;
}

/** Picks a word, draws it, sends it and returns home. */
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

/** Returns the used memory in kilobytes after garbage collection. */
async function heap(page: Page): Promise<number> {
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('HeapProfiler.collectGarbage');
  const { usedSize } = await devTools.send('Runtime.getHeapUsage');
  await devTools.detach();
  return usedSize / 1024;
}
