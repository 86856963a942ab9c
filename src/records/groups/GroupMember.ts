import type { Timestamp } from '../../backend/Timestamp';
import { blockTypes, groupRoles, memberStatuses } from '../enumerations';
import {
  type Field,
  integer,
  nullable,
  oneOf,
  type RecordOf,
  shape,
  text,
  timeOfWrite,
  withDefault,
} from '../shape';
import { parseTimestamp, ServerTimestampConverter } from '../times';

/** Written only if the record has a time. Reading always returns one. */
const timeIfSet: Field<Timestamp | undefined> = {
  read: (fields, key) => parseTimestamp(fields[key]),
  write: ServerTimestampConverter.write,
  maxAhead: 0,
};

/** A player's membership in a group. */
export const groupMemberShape = shape({
  playerId: text,
  role: oneOf(groupRoles),
  status: oneOf(memberStatuses),
  lifeTimePoints: withDefault(integer, 0),
  contributionStreak: withDefault(integer, 0),
  invitedAt: timeIfSet,
  joinedAt: timeIfSet,
  roleChangedAt: timeIfSet,
  drawingCount: integer,
  guessCount: integer,
  lastSeen: timeIfSet,
});
export type GroupMember = RecordOf<typeof groupMemberShape>;

/** Replaces a missing member. Compare by identity. */
export const emptyGroupMember: GroupMember = {
  playerId: '',
  role: 'unknown',
  status: 'unknown',
  lifeTimePoints: 0,
  contributionStreak: 0,
  invitedAt: undefined,
  joinedAt: undefined,
  roleChangedAt: undefined,
  drawingCount: 0,
  guessCount: 0,
  lastSeen: undefined,
};

/** An invitation that hasn't been answered yet. */
export const groupInviteShape = shape({
  playerId: text,
  invitedBy: text,
  /** Role that the player will have. */
  role: oneOf(groupRoles),
  invitedAt: timeOfWrite,
});
export type GroupInvite = RecordOf<typeof groupInviteShape>;

/** Why a player has left the group, was removed or never joined. */
export const groupBlockEntryShape = shape({
  playerId: text,
  type: oneOf(blockTypes),
  blockedAt: timeOfWrite,
  blockedBy: nullable(text),
  reason: nullable(text),
});
export type GroupBlockEntry = RecordOf<typeof groupBlockEntryShape>;
