import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { newGameDrawing } from '../records/DrawingData';
import { newWord } from '../records/Word';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { InventoryService } from '../registry/contracts/InventoryService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { RemoteConfigService } from '../registry/contracts/RemoteConfigService';
import type { ServiceKey } from '../registry/Registry';
import { openPlayerScope } from '../registry/services';
import { PracticeDrawingBloc } from './PracticeDrawingBloc';
import { PracticeGuessBloc } from './PracticeGuessBloc';
import { PracticeWatchBloc } from './PracticeWatchBloc';

const earned: string[] = [];
const preferences = new Map<string, string>();
const drawing = newGameDrawing('', '', '', { ...newWord(), word: 'CAT', coinReward: 2 });

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('requestAnimationFrame', () => 0);
  vi.stubGlobal('cancelAnimationFrame', () => {});
  earned.length = 0;
  preferences.clear();
  const scope = openPlayerScope();
  const provide = (key: ServiceKey<unknown>, service: unknown) => scope.register(key, service);
  provide(AppAnalytics, { logEvent: () => {} });
  provide(RemoteConfigService, {});
  provide(OwnPlayer, { playerId: 'ada' });
  provide(PreferenceStore, {
    readPreferenceString: (key: string) => preferences.get(key),
    setStringPreference: async (key: string, value: string) => preferences.set(key, value),
  });
  provide(InventoryService, {
    inventory: { coins: 100 },
    earnCoins: (amount: number, source: string) => {
      earned.push(`${source} +${amount}`);
      return 'success';
    },
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('Pencilo solves every word, pays for it once, and stops when the player leaves', async () => {
  const left = new PracticeWatchBloc(drawing);
  await vi.advanceTimersByTimeAsync(5000);
  left.close();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(earned).toEqual([]);

  const watched = new PracticeWatchBloc(drawing);
  await vi.advanceTimersByTimeAsync(3500 + 3 * 2000 + 2000);
  expect(watched.state).toEqual({ type: 'WatchSolvedState', coins: { before: 100, won: 2 } });

  const again = new PracticeWatchBloc(drawing);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(again.state).toEqual({ type: 'WatchSolvedState', coins: { before: 100, won: 0 } });
  expect(earned).toEqual(['ftue +2']);
});

test('the hints explain size, color and sample, and later help only players who do not draw', async () => {
  const draw = async (touches: boolean) => {
    const bloc = new PracticeDrawingBloc(drawing);
    const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
    await pass(800);
    bloc.add({ type: 'PenDownEvent', position: { x: 1, y: 1 } });
    expect(bloc.state).toBe('pencilSize');
    bloc.add({ type: 'PenSizeEvent', width: 8 });
    await pass(200);
    expect(bloc.state).toBe('colorPalette');
    bloc.add({ type: 'PenColorEvent', color: 0xff000000 });
    await pass(500);
    expect(bloc.state).toBe('board');
    bloc.add({ type: 'PracticeDrawingAllowedEvent' });
    expect(bloc.round.controller.hasDrawingStrokes).toBe(false);
    if (touches) bloc.add({ type: 'PenDownEvent', position: { x: 1, y: 1 } });
    await pass(7000);
    return bloc;
  };
  expect((await draw(false)).state).toBe('boardHelp');
  const drawn = await draw(true);
  expect(drawn.state).toBe('none');
  await vi.advanceTimersByTimeAsync(1000);
  expect(drawn.sendHint.value).toBe(true);
});

test('the first letter of a wrong word is pointed out until the player takes one back', async () => {
  const bloc = new PracticeGuessBloc(drawing);
  const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
  await pass(3000);
  const { board } = bloc.round.stage;
  expect(board.slots[0]?.letter).toBe('C');
  const wrong = [...board.pool.keys()].filter((index) => !'AT'.includes(board.pool[index]?.letter ?? 'A'));
  for (const index of wrong.slice(0, 2)) bloc.add({ type: 'GuessPlaceLetterEvent', index });
  expect(bloc.state).toBe('none');
  await pass(2000);
  expect(bloc.state).toBe('mistake');
  await pass(20_000);
  expect(bloc.state).toBe('mistake');
  bloc.add({ type: 'GuessRecallLetterEvent', slot: 1 });
  await pass(2000);
  expect(bloc.state).not.toBe('mistake');
  bloc.close();
});

test('no hint asks for what the player has chosen before it came', async () => {
  const bloc = new PracticeDrawingBloc(drawing);
  await vi.advanceTimersByTimeAsync(500);
  bloc.add({ type: 'PenSizeEvent', width: 8 });
  await vi.advanceTimersByTimeAsync(300);
  expect(bloc.state).toBe('colorPalette');
});
