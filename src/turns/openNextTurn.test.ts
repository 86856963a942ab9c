import { expect, test, vi } from 'vitest';
import type { GameModel } from '../data/games/GameModel';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { openPlayerScope } from '../registry/services';
import { appNavigator, type RouteName } from '../ui/navigation/Navigator';
import { openNextTurn } from './openNextTurn';

const go = (name: string) => void appNavigator.push(name as RouteName, [] as never);

test('the next turn waits while a banner has opened another page, and replaces only its own', async () => {
  appNavigator.setTable((name) => ({ name, content: () => null, transition: 'none' }));
  openPlayerScope().register(OwnPlayer, { playerId: 'me' } as OwnPlayer);
  const game = { playerId: 'me', opponentId: 'bo', myCanvasState: 'draw' } as GameModel;
  const isWanted = vi.fn(() => true);
  const context = { isWanted, showLoading: () => {} };
  go('the result');
  await openNextTurn(game, context);
  expect(appNavigator.names).toEqual(['/wordSelection']);

  isWanted.mockClear();
  const opening = openNextTurn(game, context);
  go('the banner’s page');
  await vi.waitFor(() => expect(isWanted).toHaveBeenCalled());
  expect(appNavigator.names).toEqual(['/wordSelection', 'the banner’s page']);
  appNavigator.pop();
  await opening;
  expect(appNavigator.names).toEqual(['/loadGame']);
});
