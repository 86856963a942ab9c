import { expect, test } from 'vitest';
import { groupTurnStatus } from '../../data/groups/groupTurnStatus';
import { emptyGroup } from '../../records/groups/Group';
import { listOwnGroups, withLeavingItems } from './listOwnGroups';

const turns = (ids: string, archived = '') =>
  [...ids].map((id) => {
    const settings = { chatMuteSettings: {}, groupArchiveSettings: { me: archived.includes(id) } };
    const group = { ...emptyGroup, id, settings };
    return { group, ...groupTurnStatus(group, [], 'me') };
  });

test('archived groups are listed apart, except those archived before the eyes of the player', () => {
  const steps = [turns('abc', 'a'), turns('cab', 'ac'), turns('adb', 'a')];
  let list: ReturnType<typeof listOwnGroups> | undefined;
  const seen = steps.map((groups) => {
    list = listOwnGroups(list, groups, 'me');
    return [list.shown, list.archived].map((part) => part.map(({ group }) => group.id).join(''));
  });
  expect(seen).toEqual([
    ['bc', 'a'],
    ['bc', 'a'],
    ['db', 'a'],
  ]);
});

test('an archived item keeps its position', () => {
  expect(withLeavingItems(['a', 'b', 'c'], ['a', 'c', 'new'], ['b'])).toEqual(['a', 'b', 'c', 'new']);
  expect(withLeavingItems(['a', 'c'], ['a', 'c'], ['b'])).toEqual(['a', 'c']);
});
