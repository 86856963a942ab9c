import { Timestamp } from '../../backend/Timestamp';
import { groupTypes } from '../enumerations';
import {
  boolean,
  integer,
  mapOf,
  maxLength,
  nested,
  nullable,
  oneOf,
  type RecordOf,
  shape,
  storedAs,
  text,
  texts,
  timeOfWrite,
  withDefault,
} from '../shape';

const count = nullable(integer);

const groupStats = shape({ drawings: count, drawingsFailed: count, guessing: count, guessSuccess: count });

/** Higher than the number of members, since former, invited and removed players stay listed for years. */
const maxNamed = 2000;

const groupSettings = shape({
  /** False for players who have closed the group's chat for themselves. Players without an entry take part. */
  chatMuteSettings: maxLength(maxNamed, mapOf(boolean)),
  groupArchiveSettings: maxLength(maxNamed, nullable(mapOf(boolean))),
});

const ids = withDefault(texts, []);

/** A group of players who share canvases, a chat and a streak. */
export const groupShape = shape({
  id: text,
  version: integer,
  type: oneOf(groupTypes),
  name: withDefault(text, ''),
  description: withDefault(text, ''),
  creator: text,
  /** "" if the group has no photo. */
  photo: text,
  stats: nested(groupStats),
  /** All members, including owners and moderators. */
  memberIds: ids,
  ownerIds: ids,
  moderatorIds: ids,
  invitedIds: maxLength(maxNamed, ids),
  bannedIds: maxLength(maxNamed, ids),
  currentStreak: withDefault(integer, 0),
  maxStreak: withDefault(integer, 0),
  minLevelToJoin: withDefault(integer, 1),
  guessCount: storedAs('guess_count', withDefault(integer, 0)),
  createdAt: timeOfWrite,
  updatedAt: timeOfWrite,
  /** Id of the player who last changed the name, description, photo or minimum level. */
  infoUpdatedBy: nullable(text),
  settings: nullable(nested(groupSettings)),
});
export type Group = RecordOf<typeof groupShape>;

const noStats = {
  drawings: undefined,
  drawingsFailed: undefined,
  guessing: undefined,
  guessSuccess: undefined,
};

/** Replaces a missing group. Compare by identity. */
export const emptyGroup: Group = {
  id: '',
  version: 0,
  type: 'unknown',
  name: '',
  description: '',
  creator: '',
  photo: '',
  stats: noStats,
  memberIds: [],
  ownerIds: [],
  moderatorIds: [],
  invitedIds: [],
  bannedIds: [],
  currentStreak: 0,
  maxStreak: 0,
  minLevelToJoin: 1,
  guessCount: 0,
  createdAt: Timestamp.now(),
  updatedAt: Timestamp.now(),
  infoUpdatedBy: undefined,
  settings: { chatMuteSettings: {}, groupArchiveSettings: {} },
};

export const isGroupArchivedFor = ({ settings }: Group, playerId: string): boolean =>
  settings?.groupArchiveSettings?.[playerId] ?? false;

/**
 * Returns whether the player takes part in the group's chat. Players do unless they have closed it for themselves.
 */
export const isGroupChatOpenFor = ({ settings }: Group, playerId: string): boolean =>
  settings?.chatMuteSettings[playerId] ?? true;
