import { NEVER } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { Timestamp } from '../backend/Timestamp';
import { eventShape, noEventProgress } from '../records/events/EventRecord';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { EventsService } from '../registry/contracts/EventsService';
import { openPlayerScope } from '../registry/services';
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
