import { expect, test } from 'vitest';
import { Timestamp } from '../../backend/Timestamp';
import { type EventEntry, eventShape, noEventProgress } from '../../records/events/EventRecord';
import {
  canSkipLevel,
  completeLevel,
  extendedMarks,
  orderEvents,
  scoreLevelTokens,
  secondsOf,
  skipLevel,
  startedCountdown,
  stoppedCountdown,
  timeLeft,
} from './eventRules';

const marks = [30, 20, 10];

test.each([
  [25, marks, 2],
  [20, marks, 1],
  [10, marks, 0],
  [30, extendedMarks(marks), 0],
])('a guess with %i seconds left', (seconds, marks, tokens) => {
  expect(scoreLevelTokens(marks, seconds)).toBe(tokens);
});

test('the countdown pauses between two runs, and stops at 0', () => {
  let clock = startedCountdown({ left: 40_000 }, 1000);
  clock = startedCountdown(clock, 3000);
  expect(secondsOf(timeLeft(clock, 3400))).toBe(38);
  clock = stoppedCountdown(clock, 4000);
  expect(timeLeft(clock, 900_000)).toBe(37_000);
  expect(timeLeft(startedCountdown(clock, 900_000), 999_000)).toBe(0);
});

const event = eventShape.read({
  version: 1,
  start: new Timestamp(100),
  end: new Timestamp(200),
  id: 'rush',
  status: 'active',
  title: 'Rush',
  type: 'guess_word',
  assets: { titleImg: '', collectibleImg: '', ftueImg1: '', ftueImg2: '', thumbImg: '', bgImg: '' },
  data: {
    collectible: { id: 'token', name: 'Token' },
    levels: [0, 1, 2].map((level) => ({ collect_ts: marks, drawing_id: `${level}`, timeout: 40 })),
    milestones: { 15: { rewards: { coins: 200, xp: 5 } }, 5: { rewards: { coins: 10 } } },
    num_levels: 3,
    reward: { hint: 1, colorPack: { drawings: 5, packName: 'Sweet Shop', colors: [1, 2] } },
  },
});
const at = (level: number, token = 0, milestone = 0) => ({ ...noEventProgress, level, token, milestone });

test.each([
  ['reaches a milestone', at(0, 4), 1, at(1, 5, 1), [[1, 10]]],
  [
    'reaches two milestones at once',
    at(0, 4),
    12,
    at(1, 16, 2),
    [
      [1, 10],
      [2, 200],
    ],
  ],
  ['reaches no milestone', at(0, 4), 0, at(1, 4), []],
  ['reaches a milestone again after a skipped level', at(1, 4, 1), 1, at(2, 5, 1), []],
] as const)('a level that %s', (_, before, tokens, after, boxes) => {
  const { progress, milestones, eventReward } = completeLevel(event, before, tokens);
  expect(progress).toEqual(after);
  expect(milestones.map(({ index, reward }) => [index, reward.coin])).toEqual(boxes);
  expect(eventReward).toBeUndefined();
});

test('the last level brings the reward of the event, and can only be guessed', () => {
  expect(completeLevel(event, at(2), 1).eventReward).toMatchObject({ hint: 1, colorPack: { drawings: 5 } });
  expect([at(2, 9), at(1, 0), at(1, 1)].map((progress) => canSkipLevel(event, progress))).toEqual([
    false,
    false,
    true,
  ]);
  expect(skipLevel(at(1, 1))).toEqual(at(2, 0));
});

test('new events come first, then started, finished and upcoming ones; ended ones are left out', () => {
  const entry = (id: string, start: number, end: number, level = 0, isStarted = level > 0): EventEntry => ({
    event: { ...event, id, start: new Timestamp(start), end: new Timestamp(end) },
    progress: at(level),
    isStarted,
  });
  const entries = [
    entry('coming', 200, 300),
    entry('over', 100, 150),
    entry('finished', 100, 200, 3),
    entry('begun', 100, 200, 0, true),
    entry('new, later', 100, 180),
    entry('new', 100, 170),
  ];
  const order = ['new', 'new, later', 'begun', 'finished', 'coming'];
  expect(orderEvents(entries, new Timestamp(150)).map(({ event }) => event.id)).toEqual(order);
});
