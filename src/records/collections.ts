import type { StoredMap } from '../backend/Documents';
import {
  announcedGameShape,
  announcedInviteShape,
  deletionRequestShape,
  groupSearchShape,
  playerSearchShape,
  pushTokenShape,
  robotPlanShape,
} from './backendRecords';
import {
  chatMessageKinds,
  chatMessageShape,
  chatMessageToJson,
  type GameChatItem,
  readChatMessage,
} from './ChatMessage';
import { dailySpecialPackShape } from './DailySpecialPack';
import { type DocumentKind, documentKind } from './DocumentKind';
import { drawingShape, gameDrawingShape, groupDrawingShape } from './DrawingData';
import { eventProgressShape, eventShape } from './events/EventRecord';
import { gameShape } from './GameData';
import { gameListShape } from './GameList';
import { guessRecordShape } from './GuessRecord';
import { groupShape } from './groups/Group';
import {
  type GroupChatItem,
  groupChatKinds,
  groupChatMessageShape,
  groupChatMessageToJson,
  readGroupChatMessage,
} from './groups/GroupChatMessage';
import { groupBlockEntryShape, groupInviteShape, groupMemberShape } from './groups/GroupMember';
import { raceRewardClaimShape } from './groups/GroupReward';
import {
  canvasDeadlineShape,
  groupGuessDataShape,
  groupSlotShape,
  heartbeatShape,
  slotGuessDataShape,
} from './groups/GroupSlot';
import { inboxMessageToJson, inboxShape, readInboxMessage } from './groups/InboxMessage';
import { presentGoalShape, questShape, weeklyRaceShape } from './groups/Quest';
import { withoutContributor } from './groups/withoutContributor';
import { withoutMember } from './groups/withoutMember';
import { matchShape } from './MatchData';
import { playerCohortShape } from './PlayerCohort';
import { inventoryShape, playerInventoryToJson, readPlayerInventory } from './PlayerInventory';
import { privateUserShape } from './PrivateUserData';
import { purchaseShape } from './Purchase';
import { gameReadStateShape, groupReadStateShape } from './ReadState';
import { type SpotlightItem, spotlightShape } from './SpotlightEntry';
import { supportIncidentShape } from './SupportIncident';
import { userShape } from './UserData';
import { presenceShape } from './UserPresenceData';

/**
 * Every kind of document, by its path without ids. A new kind needs an entry here and an access rule in
 * `server/documents/rules/`. The compiler reports a missing rule.
 */
export const collections = {
  users: documentKind(userShape, { indexes: [['name'], ['display_name'], ['level']], owner: 'id' }),
  'users/games': documentKind(gameListShape, { owner: 'root' }),
  private_user: documentKind(privateUserShape, { owner: 'id' }),
  'private_user/events': documentKind(eventProgressShape, { owner: 'root' }),
  player_cohorts: documentKind(playerCohortShape, { owner: 'id' }),
  presence: documentKind(presenceShape, { indexes: [['last_seen']], owner: 'id' }),
  heartbeats: documentKind(heartbeatShape, { owner: 'id' }),

  inventory: {
    ...documentKind(inventoryShape, { owner: 'id' }),
    read: readPlayerInventory,
    write: playerInventoryToJson,
  },
  'inventory/purchases': documentKind(purchaseShape, { owner: 'root' }),

  games_v1: documentKind(gameShape, {
    indexes: [['players'], ['status'], ['createdBy']],
    // A game can't go on with one player, so it is deleted for both.
    owner: { field: ['players'] },
  }),
  'games_v1/chat': {
    ...documentKind(chatMessageShape, {
      variants: Object.values(chatMessageKinds),
      indexes: [['m_time'], ['m_type']],
      compositeIndexes: ['m_type -m_time'],
      owner: { field: ['m_from'] },
    }),
    read: (data: StoredMap, id: string): GameChatItem => ({ id, message: readChatMessage(data) }),
    write: ({ message }: GameChatItem) => chatMessageToJson(message),
  },
  'games_v1/chat_logs': documentKind(gameReadStateShape, { owner: 'id' }),
  matchmaking: documentKind(matchShape, {
    indexes: [['createdBy'], ['matched'], ['createdAt']],
    compositeIndexes: ['matched -createdAt', 'matched createdBy'],
    // Phones may send an old request again, and must still get its result.
    expires: { field: ['createdAt'], days: 30 },
    owner: { field: ['createdBy'] },
  }),

  drawings_v3: documentKind(drawingShape, {
    variants: [gameDrawingShape, groupDrawingShape, drawingShape],
    indexes: [['pid'], ['gid'], ['archived']],
    compositeIndexes: ['pid -meta.ct', 'gid -meta.ct'],
    owner: { field: ['pid'] },
    // Drawings on a group's canvases stay without their artist, so that the group can go on playing.
    withoutPlayer: (drawing) => (typeof drawing.sid === 'string' ? { ...drawing, pid: '' } : undefined),
  }),
  'drawings_v3/guess_records': documentKind(guessRecordShape, { owner: 'id' }),
  'drawings_v3/group_guess': documentKind(groupGuessDataShape, { owner: 'id' }),
  spotlight: {
    ...documentKind(spotlightShape, {
      indexes: [['playerId'], ['expiryAt']],
      compositeIndexes: ['playerId expiryAt'],
      expires: { field: ['expiryAt'], days: 1 },
      owner: { field: ['playerId'] },
    }),
    read: (data: StoredMap, id: string): SpotlightItem => ({ id, entry: spotlightShape.read(data) }),
    write: ({ entry }: SpotlightItem) => spotlightShape.write(entry),
  },

  events: documentKind(eventShape, { owner: 'nobody' }),
  'events/drawings': documentKind(drawingShape, { owner: 'nobody' }),
  daily_content: documentKind(dailySpecialPackShape, { indexes: [['date']], owner: 'nobody' }),
  inbox: {
    ...documentKind(inboxShape, {
      indexes: [['playerId'], ['time']],
      // Phones don't show older ones.
      expires: { field: ['time'], days: 7 },
      owner: { field: ['playerId'] },
    }),
    read: readInboxMessage,
    write: inboxMessageToJson,
  },
  support_incidents: documentKind(supportIncidentShape, { owner: { field: ['playerId'] } }),

  groups: documentKind(groupShape, {
    indexes: [['memberIds'], ['invitedIds'], ['type'], ['name']],
    owner: { field: ['memberIds'] },
    withoutPlayer: withoutMember,
  }),
  'groups/members': documentKind(groupMemberShape, { owner: 'id' }),
  'groups/invites': documentKind(groupInviteShape, { indexes: [['invitedBy']], owner: 'id' }),
  'groups/blocklist': documentKind(groupBlockEntryShape, { owner: 'id' }),
  'groups/slots': documentKind(groupSlotShape, {
    indexes: [['type'], ['turn'], ['expired']],
    owner: 'nobody',
  }),
  'groups/slots/guess_data': documentKind(slotGuessDataShape, { owner: 'nobody' }),
  'groups/group_chat': {
    ...documentKind(groupChatMessageShape, {
      variants: Object.values(groupChatKinds),
      indexes: [['time'], ['type']],
      compositeIndexes: ['type -time'],
      owner: { field: ['senderId'] },
    }),
    read: (data: StoredMap, id: string): GroupChatItem => ({ id, message: readGroupChatMessage(data) }),
    write: ({ message }: GroupChatItem) => groupChatMessageToJson(message),
  },
  'groups/chat_logs': documentKind(groupReadStateShape, { owner: 'id' }),
  'groups/quest': documentKind(questShape, {
    indexes: [['isActive'], ['startTime']],
    owner: { field: ['playerContribution'] },
    withoutPlayer: withoutContributor,
  }),
  'groups/weeklyRace': documentKind(weeklyRaceShape, {
    indexes: [['isActive'], ['startTime']],
    owner: { field: ['playerContribution'] },
    withoutPlayer: withoutContributor,
  }),
  'groups/weeklyRace/rewards': documentKind(raceRewardClaimShape, { owner: 'id' }),

  // Only the backend reads and writes these.
  player_search: documentKind(playerSearchShape, { indexes: [['name']], owner: 'id' }),
  group_search: documentKind(groupSearchShape, { indexes: [['terms'], ['activeAt']], owner: 'nobody' }),
  canvas_deadlines: documentKind(canvasDeadlineShape, { indexes: [['dueAt']], owner: 'nobody' }),
  present_goals: documentKind(presentGoalShape, { indexes: [['dueAt']], owner: 'nobody' }),
  'robots/plans': documentKind(robotPlanShape, { indexes: [['at']], owner: 'nobody' }),
  announced_invites: documentKind(announcedInviteShape, {
    indexes: [['playerId'], ['at']],
    // After that, an invitation is announced again.
    expires: { field: ['at'], days: 7 },
    owner: { field: ['playerId'] },
  }),
  announced_games: documentKind(announcedGameShape, {
    indexes: [['at']],
    // After that, another new game is announced.
    expires: { field: ['at'], days: 1 },
    owner: { field: ['playerId'] },
  }),
  push_tokens: documentKind(pushTokenShape, { owner: { field: ['playerId'] } }),
  deletion_requests: documentKind(deletionRequestShape, { indexes: [['askedAt']], owner: 'id' }),
};

export type CollectionName = keyof typeof collections;
export type RecordOf<Name extends CollectionName> =
  (typeof collections)[Name] extends DocumentKind<infer Record, infer _> ? Record : never;
/** Type of a collection's stored documents, with their stored field names. */
export type StoredOf<Name extends CollectionName> = (typeof collections)[Name] extends {
  readonly storedType?: () => infer Stored;
}
  ? Stored
  : never;

/** Returns how documents of a collection are read and written. */
export const kindOf = <Name extends CollectionName>(
  name: Name,
): DocumentKind<RecordOf<Name>, StoredOf<Name>> =>
  collections[name] as unknown as DocumentKind<RecordOf<Name>, StoredOf<Name>>;
