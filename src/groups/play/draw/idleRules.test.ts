import { expect, test } from 'vitest';
import {
  extended,
  type IdleStep,
  type IdleWatch,
  lookedAtAgain,
  newIdleWatch,
  restored,
  secondPassed,
  touched,
} from './idleRules';

type Move = (watch: IdleWatch, now: number) => IdleWatch | IdleStep;
const shop = 5;
const openShop: Move = (watch, now) => extended(watch, shop, now);
const closeShop: Move = (watch, now) => restored(watch, shop, now);

/** Runs the rules second by second. Returns what happened, with the second at which it did. */
function play(seconds: number, moves: Readonly<Record<number, Move | readonly Move[]>> = {}): string[] {
  let watch = newIdleWatch(0);
  const log: string[] = [];
  const follow = (second: number, step: IdleWatch | IdleStep) => {
    const next = 'watch' in step ? step : { watch: step };
    if (next.watch.warningState !== watch.warningState) log.push(`${second} ${next.watch.warningState}`);
    if (next.popup) log.push(`${second} ${next.popup}`);
    if (next.beats) log.push(`${second} beat`);
    watch = next.watch;
  };
  for (let second = 1; second <= seconds; second++) {
    for (const move of [moves[second] ?? []].flat()) follow(second, move(watch, second * 1000));
    follow(second, secondPassed(watch, second * 1000 + 40));
  }
  return log;
}

const idles = ['60 startWarning', '60 open', '75 timeExpired', '75 close'];
const pauses = (from: number) => [
  `${from + 60} pausedWarning`,
  `${from + 60} open`,
  `${from + 75} timeExpired`,
];

test.each<[string, ...Parameters<typeof play>, string[]]>([
  ['nothing is done at all', 200, {}, idles],
  ['one stroke', 200, { 10: touched }, ['30 beat', ...pauses(10)]],
  [
    'an answer to the warning',
    150,
    { 65: touched },
    [...idles.slice(0, 2), '65 noWarning', '65 beat', ...pauses(65)],
  ],
  [
    'many strokes at once keep a turn alive no longer than one',
    200,
    { 5: Array.from({ length: 600 }, () => touched) },
    ['30 beat', ...pauses(5)],
  ],
  ['the shop', 130, { 10: openShop, 100: closeShop }, ['30 beat', '60 beat', '90 beat']],
  [
    'an ad within the shop',
    180,
    { 10: [openShop, openShop], 40: closeShop, 50: closeShop },
    ['30 beat', ...pauses(50).map((line) => line.replace('paused', 'start')), '125 close'],
  ],
])('%s', (_, seconds, moves, expected) => {
  expect(play(seconds, moves)).toEqual(expected);
});

test('a player who comes back after a long time is warned at once and has the full time to respond', () => {
  const away = newIdleWatch(0);
  expect(lookedAtAgain(away, 60_900)).toEqual({ watch: away });
  for (const back of [lookedAtAgain(away, 120_000), secondPassed(away, 120_000)]) {
    expect(back).toMatchObject({ popup: 'open', watch: { warningState: 'pausedWarning' } });
    expect(secondPassed(back.watch, 194_000).watch.warningState).toBe('pausedWarning');
    expect(secondPassed(back.watch, 195_000).watch.warningState).toBe('timeExpired');
  }
});

test('the group still hears of a player who draws while the phone’s clock is set back', () => {
  const watch = touched(newIdleWatch(3_600_000), 3_600_000);
  expect(secondPassed(watch, 0)).toMatchObject({ beats: true, watch: { beatAt: 0 } });
});
