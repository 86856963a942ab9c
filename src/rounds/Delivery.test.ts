import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { TurnOutcome } from '../data/games/TurnOutcome';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { openPlayerScope } from '../registry/services';
import { Delivery } from './Delivery';

beforeEach(() => {
  openPlayerScope().register(OwnPlayer, { playerId: 'ada' } as OwnPlayer);
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test('a timeout is reported, and the move counts once however many attempts succeed', async () => {
  const answers: Array<(outcome: TurnOutcome) => void> = [];
  const news: string[] = [];
  const delivery = new Delivery<string>({
    store: () => new Promise((answer) => answers.push(answer)),
    onStored: () => news.push('stored'),
    onFailed: (outcome) => news.push(outcome),
  });
  void delivery.send('a guess');
  await vi.advanceTimersByTimeAsync(15_000);
  expect(news).toEqual(['failed']);

  for (let attempt = 2; attempt <= 3; attempt++) void delivery.send('a guess');
  answers[0]?.('failed');
  await vi.advanceTimersByTimeAsync(0);
  expect(news).toEqual(['failed']);
  for (const answer of answers) answer('stored');
  await vi.advanceTimersByTimeAsync(20_000);
  expect(news).toEqual(['failed', 'stored']);
});

test('a withdrawn move is neither reported nor saved, and the next attempt is a new one', async () => {
  const signals: AbortSignal[] = [];
  const news: string[] = [];
  const answers: Array<(outcome: TurnOutcome) => void> = [];
  const delivery = new Delivery<string>({
    store: (_, signal) => {
      signals.push(signal);
      return new Promise((answer) => answers.push(answer));
    },
    backup: {
      save: (played) => news.push(`save ${played}`),
      remove: () => news.push('remove'),
      sendInBackground: () => {},
    },
    onStored: () => news.push('stored'),
    onFailed: (outcome) => news.push(outcome),
  });
  void delivery.send('a cat');
  delivery.takeBack();
  answers[0]?.('failed');
  void delivery.send('a better cat');
  await vi.advanceTimersByTimeAsync(0);
  expect(signals.map(({ aborted }) => aborted)).toEqual([true, false]);
  expect(news).toEqual(['save a cat', 'remove', 'save a better cat']);
});

test('a player who leaves right after the move was stored is not paid a second time in the background', async () => {
  const news: string[] = [];
  const delivery = new Delivery<string>({
    store: async () => 'stored',
    backup: {
      save: () => news.push('save'),
      remove: () => news.push('remove'),
      sendInBackground: () => news.push('send what is still saved'),
    },
    onStored: () => news.push('stored'),
    onFailed: () => {},
  });
  await delivery.send('a guess');
  delivery.close();
  await vi.advanceTimersByTimeAsync(1000);
  expect(news).toEqual(['save', 'remove', 'stored', 'send what is still saved']);
});

test('a move that is refused after the player has left stays saved, and the background decides about it', async () => {
  const news: string[] = [];
  const delivery = new Delivery<string>({
    store: async () => 'movedOn',
    backup: {
      save: () => news.push('save'),
      remove: () => news.push('remove'),
      sendInBackground: () => news.push('send what is still saved'),
    },
    onStored: () => {},
    onFailed: () => {},
  });
  const sent = delivery.send('a first drawing');
  delivery.close();
  await sent;
  expect(news).toEqual(['save', 'send what is still saved']);
});

test('a move that is stored when somebody else has signed in is not paid to them', async () => {
  const news: string[] = [];
  const delivery = new Delivery<string>({
    store: async () => 'stored',
    onStored: () => news.push('stored'),
    onFailed: () => {},
  });
  const sent = delivery.send('a guess');
  openPlayerScope().register(OwnPlayer, { playerId: 'bo' } as OwnPlayer);
  await sent;
  await vi.advanceTimersByTimeAsync(1000);
  expect(news).toEqual([]);
});
