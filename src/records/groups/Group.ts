import { Timestamp } from '../../backend/Timestamp';
import { groupTypes } from '../enumerations';
import {
  integer,
  mapOf,
  maybe,
  oneOf,
  orElse,
  part,
  type RecordOf,
  shape,
  storedAs,
  text,
  texts,
  timeOfWrite,
  truth,
  upTo,
} from '../shape';

const count = maybe(integer);

const groupStats = shape({ drawings: count, drawingsFailed: count, guessing: count, guessSuccess: count });

/** Those who were here once, were invited or removed add up over the years. */
const maxNamed = 2000;

const groupSettings = shape({
  /** Whether a player takes part in the chat; who isn't named does. */
  chatMuteSettings: upTo(maxNamed, mapOf(truth)),
  groupArchiveSettings: upTo(maxNamed, maybe(mapOf(truth))),
});

const ids = orElse(texts, []);

/** Players who share canvases, a chat and a streak. */
export const groupShape = shape({
  id: text,
  version: integer,
  type: oneOf(groupTypes),
  name: orElse(text, ''),
  description: orElse(text, ''),
  creator: text,
  /** "" without a photo. */
  photo: text,
  stats: part(groupStats),
  /** Everybody in the group, owners and moderators too. */
  memberIds: ids,
  ownerIds: ids,
  moderatorIds: ids,
  invitedIds: upTo(maxNamed, ids),
  bannedIds: upTo(maxNamed, ids),
  currentStreak: orElse(integer, 0),
  maxStreak: orElse(integer, 0),
  minLevelToJoin: orElse(integer, 1),
  guessCount: storedAs('guess_count', orElse(integer, 0)),
  createdAt: timeOfWrite,
  updatedAt: timeOfWrite,
  /** Who last changed name, description, photo or minimum level. */
  infoUpdatedBy: maybe(text),
  settings: maybe(part(groupSettings)),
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
