import { BehaviorSubject, Subject, throwError } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { emptyGroup } from '../../records/groups/Group';
import { emptyGroupSlot, type GroupSlot } from '../../records/groups/GroupSlot';
import { LiveGroupTurns } from './LiveGroupTurns';

test('says whose turn it is once the canvases are known, not before, also if those of one group cannot be read', () => {
  vi.useFakeTimers();
  const canvases = new Subject<readonly GroupSlot[]>();
  const turns = new LiveGroupTurns({
    playerId: 'ada',
    groups: { playerGroups: new BehaviorSubject([{ ...emptyGroup, id: 'unreadable' }, emptyGroup]) },
    play: { slotsStream: (id) => (id ? throwError(() => new Error('Unreadable')) : canvases) },
  });
  const seen: unknown[] = [];
  turns.all.subscribe((all) => seen.push(all.map(({ turn }) => turn)));
  vi.advanceTimersByTime(1000);
  canvases.next([{ ...emptyGroupSlot, state: 'guess', turn: 'bo' }]);
  vi.advanceTimersByTime(1000);
  expect(seen).toEqual([['guess', undefined]]);
  turns.close();
  vi.useRealTimers();
});
