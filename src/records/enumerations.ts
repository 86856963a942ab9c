/**
 * Fixed sets of values that several features store: a list if the stored text is the value's name, otherwise a table.
 * Sets that belong to one record are defined beside that record. `decodeStoredEnum` reads them.
 */

// Players
export const presences = ['online', 'offline'] as const;
export type Presence = (typeof presences)[number];

export const retentionCohorts = {
  undefined: 'undefined',
  newPlayer: 'new',
  returning: 'returning',
  current: 'current',
  lapsed: 'lapsed',
} as const;
export type RetentionCohort = keyof typeof retentionCohorts;

export const activityCohorts = ['undefined', 'low', 'medium', 'high'] as const;
export type ActivityCohort = (typeof activityCohorts)[number];

export const engagementCohorts = ['undefined', 'low', 'medium', 'high'] as const;
export type EngagementCohort = (typeof engagementCohorts)[number];

export const supportIncidentTypes = [
  'unknown',
  'reportPlayer',
  'reportGroup',
  'playerFeedback',
  'gameIssue',
] as const;
export type SupportIncidentType = (typeof supportIncidentTypes)[number];

export const supportIncidentStatuses = ['open', 'resolved', 'closed'] as const;
export type SupportIncidentStatus = (typeof supportIncidentStatuses)[number];

export const inviteTypes = ['gameInvite', 'groupInvite'] as const;
export type InviteType = (typeof inviteTypes)[number];

// Groups
export const slotStates = ['unknown', 'empty', 'draw', 'guess'] as const;
export type SlotState = (typeof slotStates)[number];

export const slotTypes = ['defaultSlot', 'limitedDrawing', 'canvasReward', 'unknown'] as const;
export type SlotType = (typeof slotTypes)[number];

export const groupTypes = ['unknown', 'public', 'private'] as const;
export type GroupType = (typeof groupTypes)[number];

export const groupRoles = ['unknown', 'owner', 'moderator', 'member'] as const;
export type GroupRole = (typeof groupRoles)[number];

export const memberStatuses = ['unknown', 'invited', 'joined'] as const;
export type MemberStatus = (typeof memberStatuses)[number];

export const blockTypes = ['unknown', 'kicked', 'rejected', 'banned', 'left', 'inviteWithdrawn'] as const;
export type BlockType = (typeof blockTypes)[number];

export const groupDetailsChangeTypes = ['name', 'description', 'info'] as const;
export type GroupDetailsChangeType = (typeof groupDetailsChangeTypes)[number];

export const heartBeatDataTypes = ['unknown', 'groupDraw'] as const;
export type HeartBeatDataType = (typeof heartBeatDataTypes)[number];

export const tiers = ['bronze', 'silver', 'gold', 'starter', 'platinum', 'unknown'] as const;
export type Tier = (typeof tiers)[number];

export const streakBreakReasons = ['groupDrawingExpired', 'groupDrawingFailed'] as const;
export type StreakBreakReason = (typeof streakBreakReasons)[number];

export const inboxTypes = [
  'questReward',
  'weeklyRaceReward',
  'groupInvite',
  'groupDeleted',
  'playerKicked',
  'streakBreak',
  'lbPoints',
  'groupGuessFailed',
  'questCompleted',
  'weeklyRacePosition',
  'unknown',
] as const;
export type InboxType = (typeof inboxTypes)[number];

// Chat: stored by number
export const chatMessageTypes = { unknown: -1, text: 0, drawing: 1, guessed: 2 } as const;
export type ChatMessageType = keyof typeof chatMessageTypes;

export const groupChatMessageTypes = {
  unknown: -1,
  text: 0,
  drawingSent: 10,
  guess: 11,
  attemptedGuess: 12,
  drawingExpire: 13,
  drawingFail: 14,
  newCanvasAdded: 15,
  questStarted: 21,
  questGoalNotAchieved: 22,
  questCompleted: 23,
  questCanvasAdded: 24,
  weeklyRaceStarted: 31,
  weeklyRaceCompleted: 33,
  groupCreated: 41,
  groupPlayerAdded: 42,
  groupPlayerJoined: 43,
  groupPlayerPromotedToOwner: 44,
  groupPlayerPromotedToModerator: 45,
  groupPlayerLeft: 46,
  groupPlayerKicked: 47,
  groupDetailsUpdated: 48,
  groupStreakBroken: 51,
  groupDrawingLiked: 52,
} as const;
export type GroupChatMessageType = keyof typeof groupChatMessageTypes;

// Events and inspiration
export const eventStatuses = ['active', 'preparing', 'unknown'] as const;
export type EventStatus = (typeof eventStatuses)[number];

export const eventTypes = {
  guessWord: 'guess_word',
  guessIdioms: 'guess_idioms',
  unknown: 'unknown',
} as const;
export type EventType = keyof typeof eventTypes;

export const inspirationAssetCostTypes = ['free', 'coin', 'w2e'] as const;
export type InspirationAssetCostType = (typeof inspirationAssetCostTypes)[number];

export const difficultyLevels = ['easy', 'medium', 'hard', 'unknown'] as const;
export type DifficultyLevel = (typeof difficultyLevels)[number];

// Economy
export const userInventoryColorUnits = ['drawing'] as const;
export type UserInventoryColorUnit = (typeof userInventoryColorUnits)[number];

export const userInventoryPackTypes = ['colors'] as const;
export type UserInventoryPackType = (typeof userInventoryPackTypes)[number];

export const shopPackPriceTypes = ['coins'] as const;
export type ShopPackPriceType = (typeof shopPackPriceTypes)[number];

export const shopPackTypes = ['color'] as const;
export type ShopPackType = (typeof shopPackTypes)[number];

export const playerInventoryResults = {
  error: -1,
  success: 0,
  insufficientBalance: 1,
  incorrectInput: 2,
  notReady: 3,
  transactionNotALlowed: 4,
} as const;
export type PlayerInventoryResult = keyof typeof playerInventoryResults;
