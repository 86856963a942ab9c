import { expect, test } from 'vitest';
import { Timestamp } from '../../backend/Timestamp';
import type { GroupSlot } from '../../records/groups/GroupSlot';
import { type CanvasTurn, drawnBy, emptied, newCanvas, showing } from './canvasRules';
import { groupTurnStatus } from './groupTurnStatus';

const canvas = (turn: Partial<CanvasTurn>, hour = 0): GroupSlot => ({
  ...newCanvas('owls', turn),
  updatedAt: new Timestamp(hour * 3600),
});
const [free, mine, theirs] = [canvas({}), canvas(drawnBy('me')), canvas(drawnBy('bob'))];
const usedUp = canvas({ ...emptied(canvas({})), expired: true });

test.each([
  ['a drawing to guess comes first', [free, canvas(showing('d', 'bob'))], 'your guess'],
  ['a free canvas', [free, theirs], 'your draw'],
  ['a canvas that the player draws on', [mine, theirs], 'your draw'],
  ['everybody else draws', [theirs, theirs, usedUp], 'their draw'],
  ["the player's own drawing is up", [theirs, canvas(showing('d', 'me'))], 'their guess'],
  ['no canvas is known', [], 'their guess'],
] as const)('%s', (_, slots, expected) => {
  const { turn, othersTurn } = groupTurnStatus({ updatedAt: Timestamp.now() }, slots, 'me');
  expect(turn ? `your ${turn}` : `their ${othersTurn}`).toBe(expected);
});

test('the last move counts as activity, on whatever canvas; without canvases the last change of the group', () => {
  const group = { updatedAt: new Timestamp(5 * 3600) };
  const hourOf = (slots: readonly GroupSlot[]) =>
    groupTurnStatus(group, slots, 'me').lastActivity.seconds / 3600;
  expect(hourOf([canvas({}, 7), canvas({ expired: true }, 9), canvas({}, 8)])).toBe(9);
  expect(hourOf([])).toBe(5);
});
