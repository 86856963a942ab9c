import { NEVER } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { finishedDrawing } from '../../server/testing/finishedDrawing';
import { Timestamp } from '../backend/Timestamp';
import { eventShape, noEventProgress } from '../records/events/EventRecord';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { EventsService } from '../registry/contracts/EventsService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { openPlayerScope } from '../registry/services';
import { EventGuess, type LevelRun } from './EventGuess';
import { EventLevelBloc } from './EventLevelBloc';

const event = eventShape.read({
  version: 1,
  start: new Timestamp(0),
  end: new Timestamp(1e10),
  id: 'rush',
  status: 'active',
  title: 'Rush',
  type: 'guess_word',
  assets: { titleImg: '', collectibleImg: '', ftueImg1: '', ftueImg2: '', thumbImg: '', bgImg: '' },
  data: {
    collectible: { id: 'token', name: 'Token' },
    levels: [0, 1].map((level) => ({ collect_ts: [10], drawing_id: `${level}`, timeout: 40 })),
    num_levels: 2,
    milestones: {},
    reward: {},
  },
});

test('a level whose result the backend refuses is opened again', async () => {
  vi.stubGlobal('requestAnimationFrame', (run: () => void) => setTimeout(run, 16));
  vi.stubGlobal('cancelAnimationFrame', clearTimeout);
  const entry = { event, progress: noEventProgress, isStarted: true };
  const prepareLevel = vi.fn(async () => ({ isNew: true }));
  const scope = openPlayerScope();
  scope.register(AppAnalytics, { logEvent: () => {} } as unknown as AppAnalytics);
  const storeLevel = vi.fn(async () => false).mockResolvedValueOnce(true);
  const events = { entries: NEVER, entry: () => entry, prepareLevel, storeLevel };
  scope.register(EventsService, events as unknown as EventsService);
  const bloc = new EventLevelBloc(entry);
  bloc.guessed(1, 5);
  await Promise.resolve();
  expect(prepareLevel).not.toHaveBeenCalled();
  bloc.guessed(1, 5);
  await vi.waitFor(() => expect(bloc.state.type).toBe('tutorial'));

  // The refusal arrives while the next level is being loaded.
  let refuse = () => {};
  storeLevel.mockImplementationOnce(() => new Promise((resolve) => (refuse = () => resolve(false))));
  bloc.guessed(1, 5);
  prepareLevel.mockClear().mockImplementationOnce(async () => {
    refuse();
    await new Promise((resolve) => setTimeout(resolve));
    return { isNew: true };
  });
  bloc.add({ type: 'LoadLevelEvent' });
  await vi.waitFor(() => expect(prepareLevel).toHaveBeenCalledTimes(2));
  bloc.close();
});

test('the time of a level stands still only while something covers it, and leaving it costs no tokens', async () => {
  vi.useFakeTimers();
  const scope = openPlayerScope();
  const saveCheckpoint = vi.fn();
  scope.register(EventsService, { saveCheckpoint } as unknown as EventsService);
  scope.register(OwnPlayer, { playerId: 'ada' } as OwnPlayer);
  const drawing = finishedDrawing('bo');
  const entry = { event, progress: noEventProgress, isStarted: true };
  const prepared = { drawing, isNew: false, level: 0, secondsLeft: 40, replayPosition: 0, isExtended: false };
  const guess = new EventGuess(entry, prepared, false, {} as LevelRun);
  for (const by of ['page', 'popup'] as const) {
    guess.setCovered(by, true);
    await vi.advanceTimersByTimeAsync(9000);
    guess.setCovered(by, false);
  }
  await vi.advanceTimersByTimeAsync(6000);
  expect(saveCheckpoint).toHaveBeenLastCalledWith(
    'rush',
    expect.objectContaining({ secondsLeft: 35, isExtended: false }),
  );
  guess.close();
  vi.useRealTimers();
});
