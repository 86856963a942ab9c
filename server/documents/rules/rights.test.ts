import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Backend } from '../../../src/backend/Backend';
import {
  arrayUnion,
  type DocumentPath,
  deleteField,
  type FieldChange,
  type Filter,
  increment,
  type StoredMap,
  serverTime,
  type WriteMap,
} from '../../../src/backend/Documents';
import { Timestamp } from '../../../src/backend/Timestamp';
import { finishedGuess, sentDrawing } from '../../../src/data/games/turnRules';
import { canvasPrice, newBoughtSlot } from '../../../src/data/groups/canvasRules';
import { newGroupRecord } from '../../../src/data/groups/createGroup';
import { newGroupMember } from '../../../src/data/groups/recordStep';
import { chatMessageToJson } from '../../../src/records/ChatMessage';
import type { CollectionName } from '../../../src/records/collections';
import { gameDrawingToMap } from '../../../src/records/DrawingData';
import { eventProgressShape, noEventProgress } from '../../../src/records/events/EventRecord';
import { type GameData, gameDataToJson, newGameData } from '../../../src/records/GameData';
import { guessRecordToJson, newGuessRecord } from '../../../src/records/GuessRecord';
import { groupShape } from '../../../src/records/groups/Group';
import {
  type GroupChatKind,
  type GroupChatMessage,
  groupChatMessageToJson,
} from '../../../src/records/groups/GroupChatMessage';
import {
  groupBlockEntryShape,
  groupInviteShape,
  groupMemberShape,
} from '../../../src/records/groups/GroupMember';
import { raceRewardClaimShape } from '../../../src/records/groups/GroupReward';
import {
  emptyGroupGuessData,
  emptySlotGuessData,
  type GroupGuessData,
  groupGuessDataShape,
  groupSlotShape,
  heartbeatShape,
  slotGuessDataShape,
} from '../../../src/records/groups/GroupSlot';
import {
  defaultQuest,
  defaultWeeklyRace,
  questShape,
  weeklyRaceShape,
} from '../../../src/records/groups/Quest';
import { matchDataToJson, newMatchData } from '../../../src/records/MatchData';
import { playerInventoryToJson } from '../../../src/records/PlayerInventory';
import { powerupCounts } from '../../../src/records/PowerupCounts';
import { purchaseShape } from '../../../src/records/Purchase';
import { emptyReadState, gameReadStateShape, groupReadStateShape } from '../../../src/records/ReadState';
import { newSpotlightEntry, spotlightShape } from '../../../src/records/SpotlightEntry';
import { supportIncidentShape } from '../../../src/records/SupportIncident';

import { newUserData, userDataToJson } from '../../../src/records/UserData';
import { finishedDrawing } from '../../testing/finishedDrawing';
import { startTestServer, type TestServer } from '../../testing/testServer';

/**
 * Who may do what with each kind of document. Ada has drawn `drawing` for Bob, who has to guess it in `game`; Eve has
 * no part in it. Ada owns the private `group`, and Bob is a member. For a new kind, add a document to `stored` and
 * rows to `cases`.
 */
const people = ['ada', 'bob', 'eve'] as const;
type Person = (typeof people)[number];

let server: TestServer;
const phones = {} as Record<Person, Backend>;
const ids = {} as Record<Person, string>;
let game: GameData;
beforeAll(async () => {
  server = await startTestServer();
  for (const name of people) {
    phones[name] = await server.connect();
    ids[name] = (await phones[name].accounts.signInAnonymously()).uid;
  }
  game = sentDrawing({ ...newGameData(ids.ada, ids.bob, 'friends'), id: 'game' }, ids.ada, 'drawing', now)!;
});
afterAll(() => server.close());

const purse = { coins: 200, colors: [], powerups: powerupCounts(() => 1) };
const now = Timestamp.now();
const ahead = Timestamp.fromMillis(now.toMillis() + 7 * 24 * 3_600_000);

function drawingOf(playerId: string, id: string, text = 'CAT'): StoredMap {
  return gameDrawingToMap(finishedDrawing(playerId, { id, word: { word: text } }));
}

function guessOf(playerId: string, guessed: boolean, gid = 'game'): StoredMap {
  const record = newGuessRecord({ dkey: 'drawing', word: 'CAT', pid: playerId, gid, cid: 'canvas' });
  record.result = { guessed, previousStreak: 0, guessTime: 1 };
  return guessRecordToJson(record);
}

const messageOf = (senderId: string, rest: object = {}) =>
  chatMessageToJson({ type: 'text', senderId, time: now, text: 'Hello', ...rest }) as StoredMap;

const groupOf = (type: 'private' | 'public', id: string, change: object = {}): WriteMap =>
  groupShape.write({ ...newGroupRecord(id, ids.ada, { type, name: 'Owls' }), ...change });

const groupLine = (type: GroupChatKind, details: object) =>
  groupChatMessageToJson({ type, time: now, ...details } as GroupChatMessage);

/** The documents that exist before each case. */
const stored = (): ReadonlyArray<readonly [DocumentPath, WriteMap]> => [
  [['users', ids.ada], userDataToJson(newUserData('Ada', ids.ada, 'ada', '')) as StoredMap],
  [['private_user', ids.ada], { featureData: { playerProgress: { levelStats: { 0: {} } } } }],
  [['inventory', ids.ada], playerInventoryToJson(purse)],
  [['games_v1', 'game'], gameDataToJson(game) as StoredMap],
  [
    ['games_v1', 'game', 'chat', 'message'],
    { ...messageOf(ids.ada, { reactions: { [ids.ada]: '👍' } }), m_likes: { [ids.bob]: 'liked' } },
  ],
  [['games_v1', 'game', 'chat', 'liked'], messageOf(ids.bob, { replyToId: 'message' })],
  [['drawings_v3', 'drawing'], drawingOf(ids.ada, 'drawing')],
  [['drawings_v3', "Bob's"], drawingOf(ids.bob, "Bob's")],
  [['users', ids.eve], { id: ids.eve, level: 3 }],
  [['private_user', ids.eve], { featureData: { privateGroupsCreated: 2 } }],
  [['inventory', ids.eve], playerInventoryToJson(purse)],
  [['inbox', 'news'], { playerId: ids.ada }],
  [['groups', 'group'], groupOf('private', 'group', { memberIds: [ids.ada, ids.bob] })],
  [[...members, ids.bob], groupMemberShape.write(newGroupMember(ids.bob, 'member'))],
  [[...groupChat, 'line'], groupLine('text', { text: 'Hello', senderId: ids.ada })],
  [['presence', ids.ada], { status: 'online', last_seen: now }],
  [['push_tokens', 'phone'], { playerId: ids.ada }],
  [['announced_invites', 'group.eve'], { playerId: ids.eve, at: now }],
  [['announced_games', 'ada.eve'], { playerId: ids.eve, at: now }],
  [
    [...group, 'quest', 'goal'],
    questShape.write({ ...defaultQuest(), isActive: false, result: questResult() }),
  ],
  [race, weeklyRaceShape.write({ ...defaultWeeklyRace(), isActive: false, result: raceResult() })],
  [[...race, 'rewards', ids.bob], raceRewardClaimShape.write({ claimed: false, data: prize })],
  [['canvas_deadlines', 'group.slot'], { groupId: 'group', slotId: 'slot', dueAt: ahead }],
  [['present_goals', 'group.quest'], { groupId: 'group', goalId: 'goal', dueAt: ahead }],
  [['robots', 'games', 'plans', 'game'], { at: ahead }],
];

const prize = { powerups: undefined, colors: undefined, xp: 5, coins: 5, expireAt: ahead };
const rewardedPlayers = () => ({ [ids.bob]: false });
const raceResult = () => ({ newRaceId: 'next', rewardedPlayers: rewardedPlayers() });
const questResult = () => ({
  goalAchieved: true,
  expired: false,
  nextQuestId: undefined,
  nextQuestTier: undefined,
  canvasReward: undefined,
  playerReward: prize,
  rewardedPlayers: rewardedPlayers(),
});

const likeWith = (...players: string[]) => ({ senderId: ids.bob, players, replyToMessageId: 'line' });

type Act = (phone: Backend) => Promise<unknown>;
const get =
  (...path: string[]): Act =>
  (phone) =>
    phone.documents.get(path);
const list =
  (collection: string[], ...where: Filter[]): Act =>
  (phone) =>
    phone.documents.query({ collection, where });
const set =
  (path: DocumentPath, data: WriteMap): Act =>
  (phone) =>
    phone.documents.set(path, data);
const update =
  (path: DocumentPath, ...changes: FieldChange[]): Act =>
  (phone) =>
    phone.documents.update(path, changes);
const remove =
  (...path: string[]): Act =>
  (phone) =>
    phone.documents.delete(path);

/** Bob's guess, with or without its record. */
const guess =
  (claimed: boolean, recorded?: boolean): Act =>
  (phone) => {
    const batch = phone.documents.batch();
    batch.set(['games_v1', 'game'], gameDataToJson(finishedGuess(game, ids.bob, claimed, now)!));
    if (recorded !== undefined) {
      batch.set(['drawings_v3', 'drawing', 'guess_records', ids.bob], guessOf(ids.bob, recorded));
    }
    return batch.commit();
  };

type Case = readonly [what: string, act: () => Act, allowed: readonly Person[]];
const chat = ['games_v1', 'game', 'chat'];
const records = ['drawings_v3', 'drawing', 'guess_records'];
const group = ['groups', 'group'];
const members = [...group, 'members'];
const groupChat = [...group, 'group_chat'];
const race = [...group, 'weeklyRace', 'goal'];
const everybody = people;
const nobody: readonly Person[] = [];

const isArchived: Filter = { field: ['archived'], is: '==', value: true };

const cases: Readonly<Record<CollectionName, readonly [Case, ...Case[]]>> = {
  users: [
    ['see a player', () => get('users', ids.ada), everybody],
    ['change a name', () => update(['users', ids.ada], [['display_name'], 'A']), ['ada']],
    ['use an earned title', () => rise('Newbie'), ['ada']],
    ["use a title that wasn't earned", () => rise('Moderator'), nobody],
    ["use a badge that wasn't earned", () => update(['users', ids.ada], [['badge'], 'bdgDoodler']), nobody],
    ['use a photo from another site', () => showPhoto('https://elsewhere.example/p.png'), nobody],
    [
      'use a photo from a host with a similar name',
      () => showPhoto('https://fbcdn.net.example/p.png'),
      nobody,
    ],
    [
      'use the photo of the sign-in provider',
      () => showPhoto('https://graph.facebook.com/1/picture'),
      ['ada'],
    ],
    ['gain two levels at once', () => update(['users', ids.ada], [['level'], 2]), nobody],
  ],
  'users/games': [
    ['add a shared game to the list', () => listGame({}), ['ada', 'bob']],
    ['add an unknown field', () => listGame({ note: 'x' }), nobody],
    ['create an empty list', () => set(['users', ids.eve, 'games', 'gameList'], { gameIds: [] }), ['eve']],
    ['create another list', () => set(['users', ids.ada, 'games', 'other'], { gameIds: [] }), nobody],
  ],
  private_user: [
    ['read', () => get('private_user', ids.ada), ['ada']],
    ['change a missing document', () => update(['private_user', 'x'], [['a'], 1]), nobody],
    ['gain experience', () => gainXp({}), ['ada']],
    ['add an unknown field', () => gainXp({ note: 'x' }), nobody],
    ['complete a level without a number', () => gainXp({ levelStats: { x: {} } }), nobody],
  ],
  'private_user/events': [
    ['read', () => list(eventsOf(ids.ada)), ['ada']],
    ['complete a level of an unknown event', () => set([...eventsOf(ids.ada), 'none'], wonLevels(1)), nobody],
  ],
  player_cohorts: [
    ['read', () => get('player_cohorts', ids.ada), ['ada']],
    ['change it', () => set(['player_cohorts', ids.ada], {}), nobody],
  ],
  presence: [
    ['see', () => get('presence', ids.ada), everybody],
    ['write the document directly', () => update(['presence', ids.ada], [['status'], 'offline']), nobody],
  ],
  heartbeats: [['tell that Ada draws', () => set(['heartbeats', ids.ada], heartbeat), ['ada']]],
  inventory: [
    ['read', () => get('inventory', ids.ada), ['ada']],
    ['use a colour', () => countColor('#ff000000'), ['ada']],
    ["use something that isn't a colour", () => countColor('red'), nobody],
    ['spend all coins', () => pay(ids.ada, purse.coins), ['ada']],
    ['spend more coins than there are', () => pay(ids.ada, purse.coins + 1), nobody],
    [
      'use more boosts than there are',
      () => update(['inventory', ids.ada], [['powerup', 'hint'], -1]),
      nobody,
    ],
  ],
  'inventory/purchases': [
    ['record a purchase', () => recordPurchase({}), ['ada']],
    ['record an unknown field', () => recordPurchase({ note: 'x' }), nobody],
  ],
  games_v1: [
    ['read', () => get('games_v1', 'game'), ['ada', 'bob']],
    ['guess', () => guess(true, true), ['bob']],
    ['miss', () => guess(false, false), ['bob']],
    ['claim a guess without a record', () => guess(true), nobody],
    ['claim a guess that was missed', () => guess(true, false), nobody],
    ['start a game', () => begin({}), ['ada']],
    ['start a second game with the same player', () => begin({}, ids.bob), nobody],
    ['start a game as Bob at the same time', () => begin({}, ids.ada, ids.bob, "Bob's"), ['bob']],
    ['start a game without a drawing', () => begin({}, ids.eve, ids.ada, 'none'), nobody],
    ["start a game with Bob's drawing", () => begin({}, ids.eve, ids.ada, "Bob's"), nobody],
    ['start a game with an unknown field', () => begin({ note: 'x' }), nobody],
    ['start a game with a third canvas', () => begin({ canvasData: strangeCanvases() }), nobody],
  ],
  'games_v1/chat': [
    ['read', () => list(chat), ['ada', 'bob']],
    ['write as Bob', () => set([...chat, 'new'], messageOf(ids.bob)), ['bob']],
    ['write an incomplete message', () => set([...chat, 'new'], { m_from: ids.bob }), nobody],
    [
      'write a message with an unknown field',
      () => set([...chat, 'new'], { ...messageOf(ids.bob), note: 'x' }),
      nobody,
    ],
    ['react as Bob', () => update([...chat, 'message'], [['reactions', ids.bob], '😍']), ['bob']],
    ['like as Bob', () => update([...chat, 'message'], [['m_likes', ids.bob], '1']), ['bob']],
    [
      "take Ada's reaction away",
      () => update([...chat, 'message'], [['reactions', ids.ada], deleteField()]),
      ['ada'],
    ],
    ['delete a message', () => remove(...chat, 'message'), nobody],
    ['change a message', () => update([...chat, 'message'], [['m_text'], 'x']), nobody],
    ["take Bob's like back", () => unlike('message'), ['bob']],
    ['delete only the announcement of a like', () => remove(...chat, 'liked'), nobody],
  ],
  'games_v1/chat_logs': [
    [
      'save a read mark as Bob',
      () => set(['games_v1', 'game', 'chat_logs', ids.bob], gameReadStateShape.write(emptyReadState())),
      ['bob'],
    ],
  ],
  matchmaking: [
    ['look for an opponent', () => lookForMatch({}), ['ada']],
    ['create a request that is already matched', () => lookForMatch({ matched: true }), nobody],
    ['create a request with a game', () => lookForMatch({ gameId: 'game' }), nobody],
    ['create a request without a drawing', () => lookForMatch({ drawingKey: 'none' }), nobody],
    ["create a request of Ada with Bob's drawing", () => lookForMatch({ drawingKey: "Bob's" }), nobody],
  ],
  drawings_v3: [
    ['read a drawing', () => get('drawings_v3', 'drawing'), everybody],
    ['list all', () => list(['drawings_v3']), nobody],
    ['list all archived drawings', () => list(['drawings_v3'], isArchived), nobody],
    [
      "list the group's archive",
      () => list(['drawings_v3'], { field: ['gid'], is: '==', value: 'group' }, isArchived),
      ['ada', 'bob'],
    ],
    ['draw on a board without a size', () => drawOn({ w: 0, h: 0 }), nobody],
    ['draw on a board with a negative size', () => drawOn({ w: -9, h: 9 }), nobody],
    ['draw on a board', () => drawOn({ w: 9.5, h: 9 }), ['ada']],
    ["list all of Ada's at once", () => list(['drawings_v3'], is('pid', '==', ids.ada)), nobody],
    ['delete a drawing', () => remove('drawings_v3', 'drawing'), nobody],
    ['take away what a game needs', () => update(['drawings_v3', 'drawing'], ...notForGames), nobody],
    ['draw as Ada', () => set(['drawings_v3', 'd2'], drawingOf(ids.ada, 'd2')), ['ada']],
    [
      'store a drawing with an invalid id',
      () => set(['drawings_v3', 'd 2'], drawingOf(ids.ada, 'd 2')),
      nobody,
    ],
    [
      'store an undecodable drawing',
      () => set(['drawings_v3', 'd2'], { ...drawingOf(ids.ada, 'd2'), db: '%' }),
      nobody,
    ],
    [
      "add a drawing that isn't the group's to its gallery",
      () => set(['drawings_v3', 'd2'], { ...drawingOf(ids.ada, 'd2'), gid: 'group' }),
      nobody,
    ],
    ...['', 'X'.repeat(60), '   ', '\u3164\u3164\u3164', '🙂🙂🙂', 'groß'].map(
      (text): Case => [
        `draw what can't be guessed: "${text}"`,
        () => set(['drawings_v3', 'd3'], drawingOf(ids.ada, 'd3', text)),
        nobody,
      ],
    ),
  ],
  'drawings_v3/guess_records': [
    ['guess as Bob', () => set([...records, ids.bob], guessOf(ids.bob, true)), ['bob']],
    ['guess as Eve', () => set([...records, ids.eve], guessOf(ids.eve, false)), nobody],
    ['guess without a game', () => set([...records, ids.bob], guessOf(ids.bob, true, 'none')), nobody],
  ],
  'drawings_v3/group_guess': [
    ['save that Bob has started', () => set(ownGuess(), groupGuess({})), ['bob']],
    [
      'save a right guess without the other changes',
      () => set(ownGuess(), groupGuess({ guessed: true })),
      nobody,
    ],
  ],
  spotlight: [
    ['add a drawing', () => showAround('drawing'), ['ada']],
    ['add a missing drawing', () => showAround('none'), nobody],
  ],
  events: [['see', () => get('events', 'event'), everybody]],
  'events/drawings': [['see', () => get('events', 'event', 'drawings', 'drawing'), everybody]],
  daily_content: [['see', () => get('daily_content', 'today'), everybody]],
  inbox: [['throw a message away', () => remove('inbox', 'news'), ['ada']]],
  support_incidents: [
    ['report', () => report({}), ['ada']],
    ['send a very long report', () => report({ text: 'x'.repeat(50_000) }), nobody],
  ],
  groups: [
    ['open by its link', () => get('groups', 'group'), everybody],
    ['list all', () => list(['groups']), nobody],
    ['list public ones', () => list(['groups'], is('type', '==', 'public')), nobody],
    ["list Ada's", () => list(['groups'], is('memberIds', 'array-contains', ids.ada)), ['ada']],
    ['create a public group as a new player', () => set(['groups', 'new'], groupOf('public', 'new')), nobody],
    ['rename as Ada', () => update(group, [['name'], 'Bats'], [['infoUpdatedBy'], ids.ada]), ['ada']],
    ['set an empty name', () => update(group, [['name'], ' '], [['infoUpdatedBy'], ids.ada]), nobody],
    ['join as Eve', () => update(group, [['memberIds'], arrayUnion(ids.eve)]), ['eve']],
    ['invite Eve without a date', () => update(group, [['invitedIds'], arrayUnion(ids.eve)]), nobody],
    ['invite Eve', () => inviteEve, ['bob']],
    ['remove Bob', () => update(group, [['memberIds'], [ids.ada]], [['bannedIds'], [ids.bob]]), ['ada']],
    ['list Bob twice', () => update(group, [['memberIds'], [ids.ada, ids.bob, ids.bob]]), nobody],
    ['strike Ada only from the members', () => update(group, [['memberIds'], [ids.bob]]), nobody],
    ['make Bob the owner', () => update(group, [['ownerIds'], [ids.bob]]), ['ada']],
    ['leave the group without an owner', () => update(group, [['ownerIds'], []]), nobody],
    ['raise the streak', () => update(group, [['currentStreak'], 99]), nobody],
    ['delete', () => remove(...group), ['ada']],
    [
      'mute the chat for Bob',
      () => update(group, [['settings', 'chatMuteSettings', ids.bob], false]),
      ['bob'],
    ],
    ['create a private group', () => found(100), ['eve']],
    ['create a private group for too few coins', () => found(99), nobody],
    ['take the place of the next group of robots', () => found(100, {}, 'house-night-owls-2'), nobody],
    ['create a group with an unknown field', () => found(100, { note: 'x' }), nobody],
    ['invite thousands of players', () => update(group, [['invitedIds'], thousands]), nobody],
  ],
  'groups/members': [
    ['join', () => join({}), ['eve']],
    ['join with an earlier date', () => join({ joinedAt: new Timestamp(0) }), nobody],
    ['change the points', () => update([...members, ids.bob], [['lifeTimePoints'], 99]), nobody],
    ['update the last visit', () => update([...members, ids.bob], [['lastSeen'], serverTime()]), ['bob']],
    ['change only the role', () => update([...members, ids.bob], [['role'], 'owner']), nobody],
    ["change the date of Bob's role", () => update([...members, ids.bob], [['roleChangedAt'], now]), nobody],
  ],
  'groups/invites': [
    [
      'add an invitation without changing the group',
      () => set(['groups', 'group', 'invites', ids.eve], inviteOfEve()),
      nobody,
    ],
  ],
  'groups/blocklist': [
    ['block without a reason', () => set(['groups', 'group', 'blocklist', ids.bob], {}), nobody],
  ],
  'groups/slots': [
    ['buy a canvas', () => buyCanvas(canvasPrice), ['ada']],
    ['buy a canvas without paying', () => buyCanvas(canvasPrice - 1), nobody],
  ],
  'groups/slots/guess_data': [
    [
      'claim the first right guess',
      () => set([...group, 'slots', 'slot', 'guess_data', 'drawing'], firstGuess()),
      nobody,
    ],
  ],
  'groups/group_chat': [
    ['read', () => list(groupChat), ['ada', 'bob']],
    [
      'write as Bob',
      () => set([...groupChat, 'new'], groupLine('text', { text: 'Hi', senderId: ids.bob })),
      ['bob'],
    ],
    [
      'write a message with an unknown field',
      () =>
        set([...groupChat, 'new'], { ...groupLine('text', { text: 'Hi', senderId: ids.bob }), note: 'x' }),
      nobody,
    ],
    [
      'announce a like by Ada',
      () => set([...groupChat, 'like'], groupLine('groupDrawingLiked', likeWith(ids.ada))),
      nobody,
    ],
    [
      'announce an own like',
      () => set([...groupChat, 'like'], groupLine('groupDrawingLiked', likeWith())),
      ['bob'],
    ],
    [
      'post an event of the backend',
      () => set([...groupChat, 'new'], groupLine('groupPlayerLeft', { playerId: ids.bob })),
      nobody,
    ],
    ['react as Bob', () => update([...groupChat, 'line'], [['reactions', ids.bob], '😍']), ['bob']],
    ['change a message', () => update([...groupChat, 'line'], [['text'], 'x']), nobody],
    ['delete a message', () => remove(...groupChat, 'line'), nobody],
  ],
  'groups/chat_logs': [
    [
      'save a read mark as Bob',
      () => set([...group, 'chat_logs', ids.bob], groupReadStateShape.write(emptyReadState())),
      ['bob'],
    ],
  ],
  'groups/quest': [
    ["collect Bob's reward", () => collect('quest'), ['bob']],
    ["collect a reward that doesn't exist", () => collect('quest', ids.eve), nobody],
    ['change the score', () => update([...group, 'quest', 'goal'], [['questScore'], 99]), nobody],
  ],
  'groups/weeklyRace': [
    ["collect Bob's reward", () => collect('weeklyRace'), ['bob']],
    ['change the points of the race', () => update(race, [['playerContribution', ids.bob], 99]), nobody],
  ],
  'groups/weeklyRace/rewards': [
    ['see', () => get(...race, 'rewards', ids.bob), ['bob']],
    ['collect a reward again', () => update([...race, 'rewards', ids.bob], [['claimed'], false]), nobody],
  ],
  player_search: [['read past the search', () => get('player_search', ids.bob), nobody]],
  group_search: [['read past the search', () => get('group_search', 'group'), nobody]],
  canvas_deadlines: [['put off', () => remove('canvas_deadlines', 'group.slot'), nobody]],
  'robots/plans': [['hurry a robot', () => remove('robots', 'games', 'plans', 'game'), nobody]],
  present_goals: [['put off', () => remove('present_goals', 'group.quest'), nobody]],
  announced_invites: [['forget', () => remove('announced_invites', 'group.eve'), nobody]],
  announced_games: [['forget', () => remove('announced_games', 'ada.eve'), nobody]],
  push_tokens: [['read', () => get('push_tokens', 'phone'), nobody]],
  deletion_requests: [['ask past the page', () => set(['deletion_requests', ids.ada], {}), nobody]],
};

const is = (field: string, comparison: Filter['is'], value: string): Filter => ({
  field: [field],
  is: comparison,
  value,
});

function begin(change: object, opponentId = ids.eve, playerId = ids.ada, drawingId = 'drawing'): Act {
  const begun = { ...newGameData(playerId, opponentId, 'friends'), id: 'new' };
  return set(['games_v1', 'new'], {
    ...gameDataToJson(sentDrawing(begun, playerId, drawingId, now)!),
    ...change,
  });
}

const notForGames: readonly FieldChange[] = [
  [['gid'], deleteField()],
  [['cid'], deleteField()],
];

const showPhoto = (photo: string): Act => update(['users', ids.ada], [['photo'], photo]);

const lookForMatch = (change: object): Act =>
  set(['matchmaking', 'new'], matchDataToJson({ ...newMatchData('new', ids.ada, 'drawing'), ...change }));

const gainXp = (change: WriteMap): Act => {
  const changes = { xp: increment(5), badges: arrayUnion(), titles: arrayUnion(), ...change };
  const progress = ['featureData', 'playerProgress'];
  return update(
    ['private_user', ids.ada],
    ...Object.entries(changes).map(([key, value]): FieldChange => [[...progress, key], value]),
  );
};

const listGame = (change: WriteMap): Act =>
  set(['users', ids.ada, 'games', 'gameList'], { gameIds: ['game'], ...change });

const countColor = (color: string): Act =>
  update(['inventory', ids.ada], [['colorChanges', color], increment(1)]);

const recordPurchase = (change: WriteMap): Act =>
  set(['inventory', ids.ada, 'purchases', 'new'], {
    ...purchaseShape.write({
      packId: 'pack',
      price: 9.5,
      packType: 'colors',
      purchaseTime: '2024-03-05T10:00:00.000',
      success: true,
    }),
    ...change,
  });

const showAround = (drawingId: string): Act =>
  set(['spotlight', drawingId], spotlightShape.write(newSpotlightEntry(drawingId, ids.ada)));

const report =
  (data: Record<string, string>): Act =>
  (phone) =>
    phone.documents.add(
      ['support_incidents'],
      supportIncidentShape.write({
        createdAt: now,
        createdBy: ids.ada,
        playerId: ids.ada,
        incidentType: 'playerFeedback',
        status: 'open',
        data,
      }),
    );

const eventsOf = (playerId: string) => ['private_user', playerId, 'events'];

const collect = (kind: 'quest' | 'weeklyRace', playerId = ids.bob): Act =>
  update([...group, kind, 'goal'], [['result', 'rewardedPlayers', playerId], true]);

const heartbeat = heartbeatShape.write({
  type: 'groupDraw',
  ts: now,
  gid: 'group',
  sid: 'slot',
  beat: 1,
  tts: 1,
});

const ownGuess = () => ['drawings_v3', 'drawing', 'group_guess', ids.bob];
const groupGuess = (change: Partial<GroupGuessData>) =>
  groupGuessDataShape.write({ ...emptyGroupGuessData, groupId: 'group', slotId: 'slot', ...change });
const firstGuess = () => slotGuessDataShape.write({ ...emptySlotGuessData, firstGuess: ids.bob });

const wonLevels = (level: number) => eventProgressShape.write({ ...noEventProgress, level });

const pay = (playerId: string, price: number): Act =>
  update(['inventory', playerId], [['currency', 'coins'], increment(-price)]);

/** Eve has already created the groups that are free. */
const found =
  (price: number, change: WriteMap = {}, id = 'new'): Act =>
  (phone) => {
    const record = newGroupRecord(id, ids.eve, { type: 'private', name: 'Bats' });
    return phone.documents
      .batch()
      .set(['groups', id], { ...groupShape.write(record), ...change })
      .set(['groups', id, 'members', ids.eve], groupMemberShape.write(newGroupMember(ids.eve, 'owner')))
      .update(['private_user', ids.eve], [[['featureData', 'privateGroupsCreated'], 3]])
      .update(['inventory', ids.eve], [[['currency', 'coins'], increment(-price)]])
      .commit();
  };

const thousands = Array.from({ length: 3000 }, (_, at) => `player${at}`);

const buyCanvas =
  (price: number): Act =>
  (phone) =>
    phone.documents
      .batch()
      .set(
        [...group, 'slots', 'new'],
        groupSlotShape.write({ ...newBoughtSlot(ids.ada, 'group'), id: 'new' }),
      )
      .update(['inventory', ids.ada], [[['currency', 'coins'], increment(-price)]])
      .commit();

const join =
  (change: WriteMap): Act =>
  (phone) =>
    phone.documents
      .batch()
      .update(group, [[['memberIds'], arrayUnion(ids.eve)]])
      .set([...members, ids.eve], { ...groupMemberShape.write(newGroupMember(ids.eve, 'member')), ...change })
      .commit();

/** The game's canvases with an additional one for Eve, who isn't in the game. */
function strangeCanvases(): WriteMap {
  const { canvasData } = gameDataToJson(game) as { canvasData: StoredMap };
  return { ...canvasData, [ids.eve]: canvasData[ids.ada]! };
}

function drawOn(size: StoredMap): Act {
  const { meta, ...drawing } = drawingOf(ids.ada, 'new');
  return set(['drawings_v3', 'new'], { ...drawing, meta: { ...(meta as StoredMap), s: size } });
}

const inviteOfEve = (): WriteMap =>
  groupInviteShape.write({ playerId: ids.eve, invitedBy: ids.bob, role: 'member', invitedAt: now });

const inviteEve: Act = (phone) =>
  phone.documents
    .batch()
    .update(group, [[['invitedIds'], arrayUnion(ids.eve)]])
    .set([...group, 'invites', ids.eve], inviteOfEve())
    .commit();

/** Removes Bob's like of a message together with its announcement. */
const unlike =
  (id: string): Act =>
  (phone) =>
    phone.documents
      .batch()
      .delete([...chat, 'liked'])
      .update([...chat, id], [[['m_likes', ids.bob], deleteField()]])
      .commit();

/** Completes a level. */
function rise(title: string): Act {
  return update(['users', ids.ada], [['level'], 1], [['title'], title]);
}

const rows = Object.entries(cases).flatMap(([kind, all]) =>
  all.map(([what, act, allowed]) => [`${kind}: ${what}`, act, allowed] as const),
);
test.each(rows)('%s', async (_what, act, allowed) => {
  for (const person of people) {
    server.services.commits.run((documents) => {
      for (const [path, data] of stored()) documents.set(path, data);
      for (const id of Object.values(ids)) documents.delete([...records, id]);
      const purchases = ['inventory', ids.ada, 'purchases'];
      for (const path of [['games_v1'], ['groups'], ['matchmaking'], [...group, 'slots'], purchases]) {
        documents.delete([...path, 'new']);
      }
      documents.delete([...members, ids.eve]);
      documents.delete(['spotlight', 'drawing']);
      documents.delete(ownGuess());
      documents.delete(['users', ids.ada, 'games', 'gameList']);
    });
    const answer = await act()(phones[person]).then(
      () => 'allowed',
      ({ code }: { code: string }) => code,
    );
    expect([person, answer]).toEqual([person, allowed.includes(person) ? 'allowed' : 'permission-denied']);
  }
});

test("a guess record can't be changed or deleted", async () => {
  const path = [...records, ids.bob];
  server.services.commits.run((documents) => documents.set(path, guessOf(ids.bob, false)));
  for (const act of [set(path, guessOf(ids.bob, true)), remove(...path)]) {
    await expect(act(phones.bob)).rejects.toMatchObject({ code: 'permission-denied' });
  }
});

test("errors don't tell other players how many coins a player has", async () => {
  const most = 1024 * 1024;
  for (const length of [10, most - 60, most + 60]) {
    const write = update(['inventory', ids.ada], [['note'], 'x'.repeat(length)]);
    await expect(write(phones.eve)).rejects.toMatchObject({ code: 'permission-denied' });
  }
  const reads = phones.eve.documents.transaction(async (transaction) => {
    await transaction.get(['inventory', ids.ada]);
  });
  await expect(reads).rejects.toMatchObject({ code: 'permission-denied' });
});

test("errors don't tell other players whether a document exists", async () => {
  const refusalOf = (act: Act) => Promise.resolve(act(phones.eve)).then(String, (error) => error.message);
  for (const kind of ['inventory', 'deletion_requests']) {
    server.services.commits.run((documents) => documents.set([kind, ids.bob], { playerId: ids.bob }));
    for (const write of [(path: string[]) => remove(...path), (path: string[]) => update(path, [['a'], 1])]) {
      const [there, missing] = [await refusalOf(write([kind, ids.bob])), await refusalOf(write([kind, 'x']))];
      expect(there).toContain('Not allowed to write');
      expect(missing).toBe(there.replace(ids.bob, 'x'));
    }
  }
});

test("a suspended player can't write messages, even with the game still open", async () => {
  const say: ReadonlyArray<readonly [DocumentPath, WriteMap]> = [
    [[...chat, 'late'], messageOf(ids.bob)],
    [[...groupChat, 'late'], groupLine('text', { text: 'Hi', senderId: ids.bob })],
  ];
  server.services.commits.run((documents) => {
    documents.set(['games_v1', 'game'], gameDataToJson(game));
    documents.set(group, groupOf('private', 'group', { memberIds: [ids.ada, ids.bob] }));
    documents.set(['users', ids.bob], { ...documents.get(['users', ids.bob]), suspended: true });
  });
  for (const [path, message] of say) {
    await expect(set(path, message)(phones.bob)).rejects.toMatchObject({ code: 'permission-denied' });
  }
  server.services.commits.run((documents) => documents.update(['users', ids.bob], [[['suspended'], false]]));
  for (const [path, message] of say) await set(path, message)(phones.bob);
});

test('invitations and blocklist entries can only be written together with the new membership', async () => {
  const { ada, bob, eve } = ids;
  const kicked = {
    playerId: eve,
    type: 'kicked',
    blockedAt: now,
    blockedBy: ada,
    reason: undefined,
  } as const;
  const [entry, invite] = [
    [...group, 'blocklist', eve],
    [...group, 'invites', bob],
  ];
  const lists = { memberIds: [ada], bannedIds: [eve], invitedIds: [bob] };
  server.services.commits.run((documents) => {
    documents.set(group, groupOf('private', 'group', lists));
    documents.set(entry, groupBlockEntryShape.write(kicked));
    documents.set(
      invite,
      groupInviteShape.write({ playerId: bob, invitedBy: ada, role: 'member', invitedAt: now }),
    );
  });
  const attempts: ReadonlyArray<readonly [Person, Act]> = [
    // Would let a removed player join again.
    ['eve', set(entry, groupBlockEntryShape.write({ ...kicked, type: 'rejected', blockedBy: undefined }))],
    ['eve', remove(...entry)],
    // Would send any number of notifications.
    [
      'eve',
      set(invite, groupInviteShape.write({ playerId: bob, invitedBy: eve, role: 'member', invitedAt: now })),
    ],
  ];
  for (const [person, act] of attempts) {
    await expect(act(phones[person])).rejects.toMatchObject({ code: 'permission-denied' });
  }
});
