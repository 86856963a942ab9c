import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { TurnOutcome } from '../data/games/TurnOutcome';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { openPlayerScope } from '../registry/services';
import { keptMoveKeys } from './keptMoves';
import { MoveSender } from './MoveSender';

beforeEach(() => {
  openPlayerScope().register(OwnPlayer, { playerId: 'ada' } as OwnPlayer);
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test('a slow move is reported in time, and counts once however many tries get through', async () => {
  const answers: Array<(outcome: TurnOutcome) => void> = [];
  const news: string[] = [];
  const sender = new MoveSender({
    playerId: 'ada',
    move: () => ({ type: 'playback', gameId: 'game', drawingId: 'drawing' }),
    send: () => new Promise((answer) => answers.push(answer)),
    onStored: () => news.push('stored'),
    onFailed: (outcome) => news.push(outcome),
  });
  void sender.send();
  await vi.advanceTimersByTimeAsync(15_000);
  expect(news).toEqual(['failed']);

  void sender.send();
  answers[0]?.('failed');
  await vi.advanceTimersByTimeAsync(0);
  expect(news).toEqual(['failed']);
  for (const answer of answers) answer('stored');
  answers[1]?.('stored');
  await vi.advanceTimersByTimeAsync(20_000);
  expect(news).toEqual(['failed', 'stored']);
});

test.each([
  ['outdated', 1],
  ['failed', 1],
  ['blocked', 0],
] as const)('a move that is %s is kept %i times for the next run', async (outcome, kept) => {
  const news: string[] = [];
  const sender = new MoveSender({
    playerId: 'bo',
    move: () => ({ type: 'playback', gameId: 'game', drawingId: 'drawing' }),
    send: async () => outcome,
    onStored: () => news.push('stored'),
    onFailed: (failure) => news.push(failure),
  });
  await sender.send();
  expect(news).toEqual([outcome]);
  expect(keptMoveKeys('bo')).toHaveLength(kept);
});
