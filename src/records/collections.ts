import type { StoredMap } from '../backend/Documents';
import { chatMessageToJson, type GameChatItem, readChatMessage } from './ChatMessage';
import { dailySpecialPackFromJson, dailySpecialPackToJson } from './DailySpecialPack';
import { type DocumentKind, documentKind } from './DocumentKind';
import { drawingToMap, readEventDrawingMap } from './DrawingData';
import { eventProgressShape, eventShape } from './events/EventRecord';
import { gameDataToJson, readGameData } from './GameData';
import { guessRecordToJson, readGuessRecord } from './GuessRecord';
import { groupShape } from './groups/Group';
import { type GroupChatItem, groupChatMessageToJson, readGroupChatMessage } from './groups/GroupChatMessage';
import { groupBlockEntryShape, groupInviteShape, groupMemberShape } from './groups/GroupMember';
import { raceRewardClaimShape } from './groups/GroupReward';
import {
  canvasDeadlineShape,
  groupGuessDataShape,
  groupSlotShape,
  heartbeatShape,
  slotGuessDataShape,
} from './groups/GroupSlot';
import { inboxMessageToJson, readInboxMessage } from './groups/InboxMessage';
import { presentGoalShape, questShape, weeklyRaceShape } from './groups/Quest';
import { withoutContributor } from './groups/withoutContributor';
import { withoutMember } from './groups/withoutMember';
import { matchDataToJson, readMatchData } from './MatchData';
import { playerCohortToJson, readPlayerCohort } from './PlayerCohort';
import { playerInventoryToJson, readPlayerInventory } from './PlayerInventory';
import { privateUserDataToJson, readPrivateUserData } from './PrivateUserData';
import { gameReadStateShape, groupReadStateShape } from './ReadState';
import { readSpotlightEntry, type SpotlightItem, spotlightEntryToJson } from './SpotlightEntry';
import { readUserData, userDataToJson } from './UserData';
import { readUserPresenceData, userPresenceDataToJson } from './UserPresenceData';

/** For documents that are used as they are stored. */
const asStored = { read: (data: StoredMap) => data, write: (data: StoredMap) => data };

/**
 * Every kind of document, by its path without the ids in it. A new kind is an entry here and an access rule in
 * `server/documents/rules/`; what is missing doesn't compile.
 */
export const collections = {
  users: documentKind({
    read: readUserData,
    write: userDataToJson,
    indexes: [['name'], ['display_name'], ['level']],
    owner: 'id',
  }),
  'users/games': documentKind({ ...asStored, owner: 'root' }),
  private_user: documentKind({ read: readPrivateUserData, write: privateUserDataToJson, owner: 'id' }),
  'private_user/events': documentKind({ ...eventProgressShape, owner: 'root' }),
  player_cohorts: documentKind({ read: readPlayerCohort, write: playerCohortToJson, owner: 'id' }),
  presence: documentKind({
    read: readUserPresenceData,
    write: userPresenceDataToJson,
    indexes: [['last_seen']],
    owner: 'id',
  }),
  heartbeats: documentKind({ ...heartbeatShape, owner: 'id' }),

  inventory: documentKind({ read: readPlayerInventory, write: playerInventoryToJson, owner: 'id' }),
  'inventory/purchases': documentKind({ ...asStored, owner: 'root' }),

  games_v1: documentKind({
    read: readGameData,
    write: gameDataToJson,
    indexes: [['players'], ['status']],
    // Nobody can play on alone, so the game ends for both.
    owner: { field: ['players'] },
  }),
  'games_v1/chat': documentKind({
    read: (data, id): GameChatItem => ({ id, message: readChatMessage(data) }),
    write: ({ message }) => chatMessageToJson(message),
    indexes: [['m_time'], ['m_type']],
    together: ['m_type -m_time'],
    owner: { field: ['m_from'] },
  }),
  'games_v1/chat_logs': documentKind({ ...gameReadStateShape, owner: 'id' }),
  matchmaking: documentKind({
    read: readMatchData,
    write: matchDataToJson,
    indexes: [['createdBy'], ['matched']],
    owner: { field: ['createdBy'] },
  }),

  drawings_v3: documentKind({
    read: readEventDrawingMap,
    write: drawingToMap,
    indexes: [['pid'], ['gid']],
    together: ['pid -meta.ct', 'gid -meta.ct'],
    owner: { field: ['pid'] },
    // A group goes on playing with what hangs on its canvases.
    without: (drawing) => (typeof drawing.sid === 'string' ? { ...drawing, pid: '' } : undefined),
  }),
  'drawings_v3/guess_records': documentKind({
    read: readGuessRecord,
    write: guessRecordToJson,
    owner: 'id',
  }),
  'drawings_v3/group_guess': documentKind({ ...groupGuessDataShape, owner: 'id' }),
  spotlight: documentKind({
    read: (data, id): SpotlightItem => ({ id, entry: readSpotlightEntry(data) }),
    write: ({ entry }) => spotlightEntryToJson(entry),
    indexes: [['playerId'], ['expiryAt']],
    together: ['playerId expiryAt'],
    owner: { field: ['playerId'] },
  }),

  events: documentKind({ ...eventShape, owner: 'nobody' }),
  'events/drawings': documentKind({ read: readEventDrawingMap, write: drawingToMap, owner: 'nobody' }),
  daily_content: documentKind({
    read: dailySpecialPackFromJson,
    write: dailySpecialPackToJson,
    indexes: [['date']],
    owner: 'nobody',
  }),
  inbox: documentKind({
    read: readInboxMessage,
    write: inboxMessageToJson,
    indexes: [['playerId']],
    owner: { field: ['playerId'] },
  }),
  support_incidents: documentKind({ ...asStored, owner: { field: ['playerId'] } }),

  groups: documentKind({
    ...groupShape,
    indexes: [['memberIds'], ['invitedIds'], ['type'], ['name']],
    owner: { field: ['memberIds'] },
    without: withoutMember,
  }),
  'groups/members': documentKind({ ...groupMemberShape, owner: 'id' }),
  'groups/invites': documentKind({ ...groupInviteShape, owner: 'id' }),
  'groups/blocklist': documentKind({ ...groupBlockEntryShape, owner: 'id' }),
  'groups/slots': documentKind({ ...groupSlotShape, indexes: [['type'], ['turn']], owner: 'nobody' }),
  'groups/slots/guess_data': documentKind({ ...slotGuessDataShape, owner: 'nobody' }),
  'groups/group_chat': documentKind({
    read: (data, id): GroupChatItem => ({ id, message: readGroupChatMessage(data) }),
    write: ({ message }) => groupChatMessageToJson(message),
    indexes: [['time'], ['type']],
    together: ['type -time'],
    owner: { field: ['senderId'] },
  }),
  'groups/chat_logs': documentKind({ ...groupReadStateShape, owner: 'id' }),
  'groups/quest': documentKind({
    ...questShape,
    indexes: [['isActive'], ['startTime']],
    owner: { field: ['playerContribution'] },
    without: withoutContributor,
  }),
  'groups/weeklyRace': documentKind({
    ...weeklyRaceShape,
    indexes: [['isActive'], ['startTime']],
    owner: { field: ['playerContribution'] },
    without: withoutContributor,
  }),
  'groups/weeklyRace/rewards': documentKind({ ...raceRewardClaimShape, owner: 'id' }),

  // For the backend alone.
  group_search: documentKind({ ...asStored, indexes: [['terms'], ['activeAt']], owner: 'nobody' }),
  canvas_deadlines: documentKind({ ...canvasDeadlineShape, indexes: [['dueAt']], owner: 'nobody' }),
  present_goals: documentKind({ ...presentGoalShape, indexes: [['dueAt']], owner: 'nobody' }),
  push_tokens: documentKind({ ...asStored, owner: { field: ['playerId'] } }),
  deletion_requests: documentKind({ ...asStored, indexes: [['askedAt']], owner: 'id' }),
};

export type CollectionName = keyof typeof collections;
export type RecordOf<Name extends CollectionName> =
  (typeof collections)[Name] extends DocumentKind<infer Record> ? Record : never;

/** How documents of a collection are read and written. */
export const kindOf = <Name extends CollectionName>(name: Name): DocumentKind<RecordOf<Name>> =>
  collections[name] as unknown as DocumentKind<RecordOf<Name>>;
