import { expect, test } from 'vitest';
import { Timestamp } from '../../../backend/Timestamp';
import { newCanvas } from '../../../data/groups/canvasRules';
import { emptySlotGuessData, type GroupSlot } from '../../../records/groups/GroupSlot';
import { canvasHint, isExpiring, timeLeftText } from './canvasHints';
import { canvasStatus, followCanvases, nextPlayable, orderCanvases } from './canvasStatus';

const hour = 3_600_000;
const at = (hours: number) => Timestamp.fromMillis(hours * hour);

function canvas(id: string, state: GroupSlot['state'], turn: string, since: number): GroupSlot {
  const times = { createdAt: at(since), updatedAt: at(since), turnTs: at(since) };
  return newCanvas('group', { id, state, turn, ...times });
}

const idsOf = (slots: readonly GroupSlot[]) => slots.map(({ id }) => id).join(' ');

test('canvases are sorted by what the player can do, and keep their order while others play', () => {
  const slots = [
    canvas('waits', 'draw', 'bob', 1),
    canvas('free2', 'empty', '', 4),
    canvas('guess', 'guess', 'bob', 3),
    canvas('mine', 'guess', 'me', 5),
    canvas('free1', 'empty', '', 2),
  ];
  const ordered = orderCanvases(slots, 'me');
  expect(idsOf(ordered)).toBe('mine guess free1 free2 waits');
  expect(nextPlayable(ordered, 'me')).toBe(1);

  const taken = canvas('free1', 'draw', 'bob', 6);
  const usedUp = { ...canvas('free2', 'empty', '', 6), expired: true };
  const others = slots.filter(({ id }) => !id.startsWith('free'));
  const followed = followCanvases(ordered, [canvas('new', 'empty', '', 7), taken, usedUp, ...others]);
  expect(idsOf(followed)).toBe('mine guess free1 waits new');
  expect(canvasStatus(followed[2]!, 'me')).toBe('wait');
});

test.each([
  // Members, give-ups, hours since the drawing was put on the canvas
  [2, 0, 1, '1 wrong guess away from streak break!'],
  [5, 0, 1, 'Guess fast to earn points'],
  [5, 1, 1, '1 got it wrong. Stakes are high now!'],
  [5, 2, 1, '1 wrong guess away from streak break!'],
  [30, 8, 1, '8 got it wrong. Stakes are high now!'],
  [30, 9, 1, '1 wrong guess away from streak break!'],
  [5, 0, 47.1, 'Expiring soon! Guess & save the streak'],
])('%i members, %i give-ups, after %d hours: %s', (members, giveUps, hours, text) => {
  const people = (count: number) => Array.from({ length: count }, (_, id) => `p${id}`);
  const facts = {
    status: 'guess',
    group: { name: 'Owls', memberIds: people(members) },
    name: 'Bob',
    guesses: { ...emptySlotGuessData, giveupPlayers: people(giveUps) },
    isLate: isExpiring((48 - hours) * hour),
  } as const;
  expect(canvasHint({ ...facts, isMember: true }).text).toBe(text);
  expect(canvasHint({ ...facts, isMember: false }).text).toBe('Guess fast to earn points');
});

test.each([
  [40, '8 hrs'],
  [46.9, '1 hr'],
  [47.5, '30 min'],
  [48, ''],
])('after %d hours a drawing has %s left', (hours, text) => {
  expect(timeLeftText((48 - hours) * hour)).toBe(text);
});
