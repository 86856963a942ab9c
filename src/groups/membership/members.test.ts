import { expect, test } from 'vitest';
import { Timestamp } from '../../backend/Timestamp';
import { mayChangeMembership, membershipEnd, successorIn } from '../../data/groups/membershipRules';
import { emptyGroup } from '../../records/groups/Group';
import { emptyGroupMember, type GroupMember } from '../../records/groups/GroupMember';
import { ordinal } from './createdOn';
import { orderMembersForDisplay } from './orderMembersForDisplay';

const day = 24 * 3600;
const now = new Timestamp(100 * day);
const seen = (playerId: string, contributionStreak: number, daysAgo?: number): GroupMember => ({
  ...emptyGroupMember,
  playerId,
  contributionStreak,
  lastSeen: daysAgo === undefined ? undefined : new Timestamp((100 - daysAgo) * day),
});

test('the player comes first, then owner, moderators, recent and inactive members; admins also see invited players', () => {
  const group = {
    ...emptyGroup,
    memberIds: ['unseen', 'sleeper', 'keen', 'me', 'owner', 'fresh', 'lazy', 'moderator'],
    ownerIds: ['owner'],
    moderatorIds: ['moderator'],
    invitedIds: ['guest'],
  };
  const members = [
    seen('sleeper', 50, 9),
    seen('keen', 7, 4),
    seen('fresh', 3, 0),
    seen('lazy', 50, 8),
    seen('unseen', 99),
  ];
  const others = ['keen', 'fresh', 'lazy', 'sleeper', 'unseen'];
  expect(orderMembersForDisplay(group, members, 'me', now)).toEqual(['me', 'owner', 'moderator', ...others]);
  const forAdmins = ['moderator', 'owner', 'keen', 'me', 'fresh', 'lazy', 'sleeper', 'unseen', 'guest'];
  expect(orderMembersForDisplay(group, members, 'moderator', now).toSorted()).toEqual(forAdmins.toSorted());
});

test('days get the right ordinal suffix', () => {
  const days = [1, 2, 3, 4, 11, 12, 13, 21, 22, 23, 31].map(ordinal);
  expect(days.join(' ')).toBe('1st 2nd 3rd 4th 11th 12th 13th 21st 22nd 23rd 31st');
});

test('moderators can remove members, but neither the owner nor each other', () => {
  const memberIds = ['owner', 'one', 'other', 'member'];
  const group = { ...emptyGroup, memberIds, ownerIds: ['owner'], moderatorIds: ['one', 'other'] };
  const removable = memberIds.filter((id) => mayChangeMembership(group, 'one', id, 'removed'));
  expect(removable).toEqual(['member']);
});

test('the end of a membership is announced only if another player has caused it', () => {
  const [owner, member, guest] = ['owner', 'member', 'guest'];
  const group = { ...emptyGroup, memberIds: [owner, member], ownerIds: [owner] };
  const without = { ...group, memberIds: [owner] };
  const removed = { ...without, bannedIds: [member] };
  const ends = [
    membershipEnd(group, group, member),
    membershipEnd(group, without, member),
    membershipEnd(group, removed, member),
    membershipEnd(group, undefined, member),
    membershipEnd(group, undefined, owner),
    membershipEnd(group, removed, guest),
    membershipEnd(group, undefined, guest),
    membershipEnd(emptyGroup, undefined, member),
  ];
  expect(ends).toEqual([undefined, 'own', 'removed', 'deleted', 'own', undefined, 'deleted', undefined]);
});

test.each([
  ['the moderator of longest standing', ['late', 'early'], 'early'],
  ['one from the first day on', ['late', 'first'], 'first'],
  ['else who joined first', [], 'member'],
])('an owner who leaves hands the group to %s', (_, moderatorIds, successor) => {
  const ids = ['late', 'early', 'first', 'member'];
  const group = { ...emptyGroup, memberIds: ['owner', ...ids], ownerIds: ['owner'], moderatorIds };
  const joined = { late: 4, early: 5, first: 3, member: 1 };
  const changed: Readonly<Record<string, number>> = { late: 9, early: 8 };
  const members = Object.entries(joined).map(([playerId, day]) => ({
    ...emptyGroupMember,
    playerId,
    joinedAt: new Timestamp(day),
    roleChangedAt: changed[playerId] === undefined ? undefined : new Timestamp(changed[playerId]),
  }));
  expect(successorIn(group, 'owner', members)).toBe(successor);
  expect(successorIn({ ...group, memberIds: ['owner'] }, 'owner', members)).toBeUndefined();
});
