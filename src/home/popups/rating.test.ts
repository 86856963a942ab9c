import { expect, test, vi } from 'vitest';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { openPlayerScope } from '../../registry/services';
import { dueRating, rating } from './rating';

test.each([
  ['the first milestone', { drawings: 9 }, 10],
  ['not yet reached', { drawings: 8 }, undefined],
  ['reached while the player went from turn to turn', { drawings: 12 }, 10],
  ['asked before, whatever the answer', { drawings: 12, asked: 10 }, undefined],
  ['the next one after "Not Really"', { drawings: 24, asked: 10 }, 25],
  ['too early after "LOVE IT"', { drawings: 43, asked: 10, loved: 1, lovedAt: 9 }, undefined],
  ['late enough after it', { drawings: 44, asked: 10, loved: 1, lovedAt: 9 }, 45],
  ['loved often enough', { drawings: 174, asked: 120, loved: 3, lovedAt: 119 }, undefined],
])('%s', (_, moment, milestone) => {
  expect(dueRating({ loved: 0, lovedAt: 0, asked: 0, ...moment })).toBe(milestone);
});

test('where the game can’t be rated, a milestone counts as asked', () => {
  const scope = openPlayerScope();
  const prefSetInt = vi.fn();
  scope.register(PreferenceStore, { prefGetInt: () => undefined, prefSetInt } as unknown as PreferenceStore);
  const currentPlayer = { user: { stats: { drawings: 9 } } };
  scope.register(OwnPlayer, { playerId: 'me', currentPlayer } as OwnPlayer);
  scope.register(AppAnalytics, { logEvent: () => {} } as unknown as AppAnalytics);
  expect(rating()).toBeUndefined();
  expect(prefSetInt).toHaveBeenCalledWith('me:app_rating_milestone', 10);
});
