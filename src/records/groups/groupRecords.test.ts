import { expect, test } from 'vitest';
import type { StoredMap } from '../../backend/Documents';
import { Timestamp } from '../../backend/Timestamp';
import { emptyGroup, groupShape, isGroupArchivedFor } from './Group';
import { type GroupChatMessage, groupChatMessageToJson, readGroupChatMessage } from './GroupChatMessage';
import { groupMemberShape } from './GroupMember';
import { groupSlotShape } from './GroupSlot';
import { readInboxMessage } from './InboxMessage';
import { defaultQuest, questShape } from './Quest';

const at = new Timestamp(1_700_000_000, 250_000_000);

test('a group of an older version gets defaults for missing fields', () => {
  const stored = { id: 'g', version: 1, type: 'public', creator: 'a', photo: '', stats: { drawings: 4 } };
  const group = groupShape.read({ ...stored, memberIds: ['a', 'b', 'a'], settings: null });
  expect(group).toMatchObject({ name: '', minLevelToJoin: 1, guessCount: 0, memberIds: ['a', 'b'] });
  expect(group.stats).toMatchObject({ drawings: 4, guessing: undefined });
  expect(isGroupArchivedFor(group, 'a')).toBe(false);
  expect(() => groupShape.read({ ...stored, type: 'hidden' })).toThrow('unknown, public, private');
  expect(() => groupShape.read({ ...stored, settings: {} })).toThrow('chatMuteSettings');
});

test('a group is written with its stored field names and the backend’s time', () => {
  const written = groupShape.write({ ...emptyGroup, guessCount: 3 });
  expect(written).toMatchObject({
    guess_count: 3,
    createdAt: { marker: 'serverTime' },
    infoUpdatedBy: null,
    stats: { drawings: null },
  });
});

test('members and canvases get defaults, but unknown kinds are refused', () => {
  const member = { playerId: 'a', role: 'member', status: 'joined', drawingCount: 0, guessCount: 0 };
  expect(groupMemberShape.read(member)).toMatchObject({ lifeTimePoints: 0, joinedAt: expect.any(Timestamp) });
  expect(() => groupMemberShape.read({ ...member, role: 'king' })).toThrow();
  const slot = {
    id: 's',
    version: 1,
    groupId: 'g',
    state: 'empty',
    currentStreak: 0,
    maxStreak: 0,
    type: null,
  };
  expect(groupSlotShape.read(slot)).toMatchObject({ type: 'defaultSlot', turn: '', maxDrawings: 9999999999 });
  expect(() => groupSlotShape.read({ ...slot, type: 'premium' })).toThrow();
});

test.each<[GroupChatMessage, StoredMap]>([
  [
    { type: 'text', time: at, reactions: { a: 'x' }, text: 'Hi', senderId: 'a', replyToMessageId: undefined },
    { type: 0, time: at, reactions: { a: 'x' }, text: 'Hi', senderId: 'a', replyToMessageId: null },
  ],
  [
    {
      type: 'questCompleted',
      time: at,
      reactions: undefined,
      tier: 'gold',
      rewardedPlayers: [],
      expireAt: at,
    },
    {
      type: 23,
      time: at,
      reactions: null,
      tier: 'gold',
      rewardedPlayers: [],
      expireAt: '2023-11-14T22:13:20.250Z',
    },
  ],
  [
    { type: 'weeklyRaceStarted', time: at, reactions: undefined },
    { type: 31, time: at, reactions: null },
  ],
])('a message of the group is stored and read again: %j', (message, stored) => {
  expect(groupChatMessageToJson(message)).toEqual(stored);
  expect(readGroupChatMessage(stored)).toEqual(message);
});

test('an inbox message with invalid details keeps its kind and player', () => {
  const base = { id: 'm', playerId: 'a', time: at };
  const broken = { ...base, type: 'streakBreak', reason: 'boredom' };
  expect(readInboxMessage(broken)).toEqual({ ...base, type: 'streakBreak', isComplete: false });
  expect(readInboxMessage({ ...base, type: 'groupInvite', groupId: 'g', invitedBy: 'b' })).toMatchObject({
    invitedBy: 'b',
    isComplete: true,
  });
  expect(() => readInboxMessage({ ...base, type: null })).toThrow('A value must be provided');
});

test('a quest needs its tier', () => {
  const stored = questShape.write(defaultQuest());
  expect(() => questShape.read({ ...stored, questTier: null })).toThrow('Supported values: bronze');
});
