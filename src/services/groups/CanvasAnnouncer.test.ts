import { BehaviorSubject, of, Subject } from 'rxjs';
import { expect, test } from 'vitest';
import { emptyGroup } from '../../records/groups/Group';
import { emptyGroupSlot, emptySlotGuessData, type GroupSlot } from '../../records/groups/GroupSlot';
import type { Players } from '../../registry/contracts/Players';
import { CanvasAnnouncer } from './CanvasAnnouncer';

test('members get banners about drawings in groups that aren’t open, and about guesses in the open one', async () => {
  const slots = new Subject<readonly GroupSlot[]>();
  const told: string[] = [];
  const guesses = { ...emptySlotGuessData, wordPoints: 5, giveupPlayers: ['eve'] };
  let isOpen = false;
  const announcer = new CanvasAnnouncer({
    playerId: 'me',
    groups: { playerGroups: new BehaviorSubject([{ ...emptyGroup, id: 'owls' }]) },
    play: { slotsStream: () => slots, watchSlotGuessData: () => of(guesses) },
    players: { fetchPlayer: async (id: string) => ({ user: { id } }) } as unknown as Pick<
      Players,
      'fetchPlayer'
    >,
    activity: { isOpen: () => isOpen },
    announce: (news) => told.push('points' in news ? `${news.kind} +${news.points}` : news.kind),
  });
  const show = async (state: GroupSlot['state'], turn: string) => {
    slots.next([{ ...emptyGroupSlot, id: 's', groupId: 'owls', state, turn }]);
    await new Promise((resolve) => setTimeout(resolve));
    return told.splice(0);
  };
  expect(await show('guess', 'ada')).toEqual([]);
  expect(await show('draw', 'ada')).toEqual([]);
  expect(await show('guess', 'ada')).toEqual(['groupDrawingReceived']);
  await show('draw', 'me');
  expect(await show('guess', 'me')).toEqual([]);
  expect(await show('draw', 'ada')).toEqual([]);
  isOpen = true;
  expect(await show('guess', 'ada')).toEqual([]);
  await show('guess', 'me');
  expect(await show('draw', 'ada')).toEqual(['groupDrawingGuessed +3']);
  announcer.close();
});
