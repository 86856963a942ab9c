import { BehaviorSubject, NEVER, throwError } from 'rxjs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Timestamp } from '../backend/Timestamp';
import { newSpotlightEntry, type SpotlightItem } from '../records/SpotlightEntry';
import type { SpotlightService } from '../registry/contracts/SpotlightService';
import { burstTime, SpotlightBloc, type SpotlightEvent, type SpotlightOptions } from './SpotlightBloc';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const itemAt = (minute: number): SpotlightItem => ({
  id: `d${minute}`,
  entry: newSpotlightEntry(`d${minute}`, 'ada', Timestamp.fromMillis(minute * 60_000)),
});

function open(options: Partial<SpotlightOptions> = {}, count = 5) {
  // Reversed, since the service sends them in any order.
  const live = new BehaviorSubject(Array.from({ length: count }, (_, minute) => itemAt(minute)).reverse());
  const spotlight = {
    liveSpotlightEntriesOf: () => live,
    markSpotlightViewed: vi.fn(async () => true),
    reactToSpotlight: vi.fn(async () => true),
    deleteDrawingFromSpotlight: vi.fn(async () => true),
  };
  const onFailure = vi.fn();
  const bloc = new SpotlightBloc({
    ownerId: 'ada',
    playerId: 'bo',
    newest: 0,
    spotlight: spotlight as unknown as SpotlightService,
    onFailure,
    ...options,
  });
  return { bloc, live, spotlight, onFailure };
}

const next: SpotlightEvent = { type: 'StepSpotlightPage', by: 1 };
const back: SpotlightEvent = { type: 'StepSpotlightPage', by: -1 };

test.each([
  [0, 0],
  [2, 3],
  [7, 0],
])('with %i new ones it opens at page %i', (newest, index) => {
  const { bloc } = open({ newest });
  expect(bloc.current?.id).toBe(`d${index}`);
});

test('it goes forward and back, reports each view once, and ends after the last drawing', () => {
  const { bloc, spotlight } = open({}, 2);
  for (const event of [back, next, back, next]) bloc.add(event);
  expect(bloc.current?.id).toBe('d1');
  expect(spotlight.markSpotlightViewed.mock.calls).toEqual([['d0'], ['d1']]);
  bloc.add(next);
  expect(bloc.state.isOver).toBe(true);
});

test('a reaction stays with its drawing, and is undone if the backend refuses it', async () => {
  const { bloc, spotlight, onFailure } = open();
  bloc.add({ type: 'HoldPage', why: 'reactions', isOn: true });
  bloc.add({ type: 'ReactToSpotlight', reaction: '👍' });
  bloc.add(next);
  await vi.advanceTimersByTimeAsync(burstTime);
  expect(spotlight.reactToSpotlight.mock.calls).toEqual([['d0', '👍']]);
  expect(bloc.state.items?.map(({ entry }) => entry.viewers.bo)).toEqual(['👍', ...Array(4).fill(undefined)]);
  expect(bloc.state.holds).toEqual([]);

  spotlight.reactToSpotlight.mockResolvedValueOnce(false);
  bloc.add(back);
  bloc.add({ type: 'ReactToSpotlight', reaction: '😡' });
  await vi.advanceTimersByTimeAsync(0);
  expect(bloc.current?.entry.viewers.bo).toBe('👍');
  expect(onFailure).toHaveBeenCalledOnce();
});

test('a drawing that its owner removes meanwhile stays visible; one that the player removes disappears', () => {
  const { bloc, live } = open({ playerId: 'ada' }, 3);
  bloc.add(next);
  live.next([itemAt(0)]);
  expect(bloc.current?.id).toBe('d1');
  bloc.add({ type: 'RemoveDrawing', id: 'd1' });
  expect(bloc.current?.id).toBe('d2');
  bloc.add({ type: 'RemoveDrawing', id: 'd2' });
  expect(bloc.state.isOver).toBe(true);
});

test.each([
  ['nobody answers', NEVER],
  ['it is refused', throwError(() => new Error('refused'))],
])('it ends when %s', (_, stream) => {
  const liveSpotlightEntriesOf = () => stream;
  const { bloc, onFailure } = open({ spotlight: { liveSpotlightEntriesOf } as unknown as SpotlightService });
  vi.advanceTimersByTime(10_000);
  expect(bloc.state.isOver).toBe(true);
  expect(onFailure).toHaveBeenCalledOnce();
});
