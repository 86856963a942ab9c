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

/** Those who were here once, were invited or removed add up over the years. */
const maxNamed = 2000;

const groupSettings = shape({
  /** Whether a player takes part in the chat; who isn't named does. */
  chatMuteSettings: maxLength(maxNamed, mapOf(boolean)),
  groupArchiveSettings: maxLength(maxNamed, nullable(mapOf(boolean))),
});

const ids = withDefault(texts, []);

/** Players who share canvases, a chat and a streak. */
export const groupShape = shape({
  id: text,
  version: integer,
  type: oneOf(groupTypes),
  name: withDefault(text, ''),
  description: withDefault(text, ''),
  creator: text,
  /** "" without a photo. */
  photo: text,
  stats: nested(groupStats),
  /** Everybody in the group, owners and moderators too. */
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
  /** Who last changed name, description, photo or minimum level. */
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

/** Stands where there is no group; compare by identity. */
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

/** Players may close the chat for themselves; it is open until they do. */
export const isGroupChatOpenFor = ({ settings }: Group, playerId: string): boolean =>
  settings?.chatMuteSettings[playerId] ?? true;
