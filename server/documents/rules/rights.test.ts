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
import { gameDrawingToMap, newGameDrawing } from '../../../src/records/DrawingData';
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
import { groupSlotShape } from '../../../src/records/groups/GroupSlot';
import { matchDataToJson, newMatchData } from '../../../src/records/MatchData';
import { playerInventoryToJson } from '../../../src/records/PlayerInventory';
import { powerupCounts } from '../../../src/records/PowerupCounts';
import { purchaseShape } from '../../../src/records/Purchase';
import { emptyReadState, gameReadStateShape, groupReadStateShape } from '../../../src/records/ReadState';
import { newSpotlightEntry, spotlightShape } from '../../../src/records/SpotlightEntry';
import { supportIncidentShape } from '../../../src/records/SupportIncident';

import { newUserData, userDataToJson } from '../../../src/records/UserData';
import { newWord } from '../../../src/records/Word';
import { startTestServer, type TestServer } from '../../testing/testServer';

/**
 * Who may do what with each kind of document. Ada has drawn `drawing` for Bob, who is to guess it in `game`; Eve is a
 * stranger. Ada owns the private `group`, and Bob is in it. A new kind adds its document to `stored` and its rows to `cases`.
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

const word = { ...newWord(), word: 'CAT' };
const purse = { coins: 200, colors: [], powerups: powerupCounts(() => 1) };
const now = Timestamp.now();

function drawingOf(playerId: string, id: string, text = 'CAT'): StoredMap {
  const drawing = { ...newGameDrawing('game', 'canvas', playerId, { ...word, word: text }), id };
  const meta = { ...drawing.meta, canvasSize: { width: 10, height: 10 }, endedAt: now, drawingTime: 1 };
  return gameDrawingToMap({ ...drawing, meta });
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

/** What stands there before each case. */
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
  [['users', ids.eve], { id: ids.eve, level: 3 }],
  [['private_user', ids.eve], { featureData: { privateGroupsCreated: 2 } }],
  [['inventory', ids.eve], playerInventoryToJson(purse)],
  [['inbox', 'news'], { playerId: ids.ada }],
  [['groups', 'group'], groupOf('private', 'group', { memberIds: [ids.ada, ids.bob] })],
  [[...members, ids.bob], groupMemberShape.write(newGroupMember(ids.bob, 'member'))],
  [[...groupChat, 'line'], groupLine('text', { text: 'Hello', senderId: ids.ada })],
  [['presence', ids.ada], { status: 'online', last_seen: now }],
  [['push_tokens', 'phone'], { playerId: ids.ada }],
];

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

/** Bob's move, with or without the record that belongs to it. */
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

type Case = readonly [on: CollectionName, what: string, act: () => Act, allowed: readonly Person[]];
const chat = ['games_v1', 'game', 'chat'];
const records = ['drawings_v3', 'drawing', 'guess_records'];
const group = ['groups', 'group'];
const members = [...group, 'members'];
const groupChat = [...group, 'group_chat'];
const everybody = people;
const nobody: readonly Person[] = [];

const cases: readonly Case[] = [
  ['users', 'see a player', () => get('users', ids.ada), everybody],
  ['users', 'change a name', () => update(['users', ids.ada], [['display_name'], 'A']), ['ada']],
  ['users', 'wear an earned title', () => rise('Newbie'), ['ada']],
  ['users', 'wear a title not earned', () => rise('Moderator'), nobody],
  ['users', 'wear a badge not earned', () => update(['users', ids.ada], [['badge'], 'bdgDoodler']), nobody],
  ['users', 'show a photo from elsewhere', () => showPhoto('https://elsewhere.example/p.png'), nobody],
  [
    'users',
    'show one from a host that looks like theirs',
    () => showPhoto('https://fbcdn.net.example/p.png'),
    nobody,
  ],
  ['users', 'show one from the sign-in', () => showPhoto('https://graph.facebook.com/1/picture'), ['ada']],
  ['users', 'rise two levels', () => update(['users', ids.ada], [['level'], 2]), nobody],
  ['private_user', 'read', () => get('private_user', ids.ada), ['ada']],
  ['private_user', 'change what is missing', () => update(['private_user', 'x'], [['a'], 1]), nobody],
  ['private_user', 'gain experience', () => gainXp({}), ['ada']],
  ['private_user', 'keep what the game does not know', () => gainXp({ note: 'x' }), nobody],
  ['private_user', 'win at a level that has no number', () => gainXp({ levelStats: { x: {} } }), nobody],
  ['player_cohorts', 'read', () => get('player_cohorts', ids.ada), ['ada']],
  ['users/games', 'enter a game of their own', () => listGame({}), ['ada', 'bob']],
  ['users/games', 'enter more than games', () => listGame({ note: 'x' }), nobody],
  ['inventory', 'read', () => get('inventory', ids.ada), ['ada']],
  ['inventory', 'use a colour up', () => countColor('#ff000000'), ['ada']],
  ['inventory', 'count what is no colour', () => countColor('red'), nobody],
  ['inventory/purchases', 'record a purchase', () => recordPurchase({}), ['ada']],
  ['inventory/purchases', 'record more than that', () => recordPurchase({ note: 'x' }), nobody],
  ['inventory', 'spend all coins', () => pay(ids.ada, purse.coins), ['ada']],
  ['inventory', 'owe coins', () => pay(ids.ada, purse.coins + 1), nobody],
  ['inventory', 'owe boosts', () => update(['inventory', ids.ada], [['powerup', 'hint'], -1]), nobody],
  ['games_v1', 'read', () => get('games_v1', 'game'), ['ada', 'bob']],
  ['games_v1', 'guess', () => guess(true, true), ['bob']],
  ['games_v1', 'miss', () => guess(false, false), ['bob']],
  ['games_v1', 'claim a guess without a record', () => guess(true), nobody],
  ['games_v1', 'claim a guess that was missed', () => guess(true, false), nobody],
  ['games_v1', 'begin one', () => begin({}), ['ada']],
  ['games_v1', 'begin a second one with the same player', () => begin({}, ids.bob), nobody],
  ['games_v1', 'begin one as Bob meanwhile', () => begin({}, ids.ada, ids.bob), ['bob']],
  ['games_v1', 'begin one with what no game has', () => begin({ note: 'x' }), nobody],
  ['games_v1', 'begin one with a third canvas', () => begin({ canvasData: strangeCanvases() }), nobody],
  ['games_v1/chat', 'read', () => list(chat), ['ada', 'bob']],
  ['games_v1/chat', 'write as Bob', () => set([...chat, 'new'], messageOf(ids.bob)), ['bob']],
  ['games_v1/chat', 'write without a form', () => set([...chat, 'new'], { m_from: ids.bob }), nobody],
  [
    'games_v1/chat',
    'write what no message has',
    () => set([...chat, 'new'], { ...messageOf(ids.bob), note: 'x' }),
    nobody,
  ],
  [
    'games_v1/chat',
    'react as Bob',
    () => update([...chat, 'message'], [['reactions', ids.bob], '😍']),
    ['bob'],
  ],
  ['games_v1/chat', 'like as Bob', () => update([...chat, 'message'], [['m_likes', ids.bob], '1']), ['bob']],
  [
    'games_v1/chat',
    "take Ada's reaction away",
    () => update([...chat, 'message'], [['reactions', ids.ada], deleteField()]),
    ['ada'],
  ],
  ['games_v1/chat', 'delete what was said', () => remove(...chat, 'message'), nobody],
  ['games_v1/chat', 'change what was said', () => update([...chat, 'message'], [['m_text'], 'x']), nobody],
  [
    'games_v1/chat',
    'write from next week',
    () => set([...chat, 'new'], messageOf(ids.bob, { time: ahead })),
    nobody,
  ],
  ['games_v1/chat', "take Bob's like back", () => unlike('message'), ['bob']],
  ['games_v1/chat', 'take back the announcement alone', () => remove(...chat, 'liked'), nobody],
  [
    'games_v1/chat_logs',
    'note as Bob',
    () => set(['games_v1', 'game', 'chat_logs', ids.bob], gameReadStateShape.write(emptyReadState())),
    ['bob'],
  ],
  ['groups/group_chat', 'read', () => list(groupChat), ['ada', 'bob']],
  [
    'groups/group_chat',
    'write as Bob',
    () => set([...groupChat, 'new'], groupLine('text', { text: 'Hi', senderId: ids.bob })),
    ['bob'],
  ],
  [
    'groups/group_chat',
    'write what no message has',
    () => set([...groupChat, 'new'], { ...groupLine('text', { text: 'Hi', senderId: ids.bob }), note: 'x' }),
    nobody,
  ],
  [
    'groups/group_chat',
    'say that Ada likes it too',
    () => set([...groupChat, 'like'], groupLine('groupDrawingLiked', likeWith(ids.ada))),
    nobody,
  ],
  [
    'groups/group_chat',
    'like it',
    () => set([...groupChat, 'like'], groupLine('groupDrawingLiked', likeWith())),
    ['bob'],
  ],
  [
    'groups/group_chat',
    'tell what only the backend knows',
    () => set([...groupChat, 'new'], groupLine('groupPlayerLeft', { playerId: ids.bob })),
    nobody,
  ],
  [
    'groups/group_chat',
    'react as Bob',
    () => update([...groupChat, 'line'], [['reactions', ids.bob], '😍']),
    ['bob'],
  ],
  [
    'groups/group_chat',
    'change what was said',
    () => update([...groupChat, 'line'], [['text'], 'x']),
    nobody,
  ],
  ['groups/group_chat', 'delete what was said', () => remove(...groupChat, 'line'), nobody],
  [
    'groups/chat_logs',
    'note as Bob',
    () => set([...group, 'chat_logs', ids.bob], groupReadStateShape.write(emptyReadState())),
    ['bob'],
  ],
  ['drawings_v3', 'look at one', () => get('drawings_v3', 'drawing'), everybody],
  ['drawings_v3', 'list all', () => list(['drawings_v3']), nobody],
  ['drawings_v3', 'draw on a board without a size', () => drawOn({ w: 0, h: 0 }), nobody],
  ['drawings_v3', 'draw on a board of less than nothing', () => drawOn({ w: -9, h: 9 }), nobody],
  ['drawings_v3', 'draw on a board', () => drawOn({ w: 9.5, h: 9 }), ['ada']],
  [
    'drawings_v3',
    "list Ada's",
    () => list(['drawings_v3'], { field: ['pid'], is: '==', value: ids.ada }),
    everybody,
  ],
  ['drawings_v3', 'draw as Ada', () => set(['drawings_v3', 'd2'], drawingOf(ids.ada, 'd2')), ['ada']],
  ...['', 'X'.repeat(60)].map(
    (text): Case => [
      'drawings_v3',
      `draw a word of ${text.length} letters`,
      () => set(['drawings_v3', 'd3'], drawingOf(ids.ada, 'd3', text)),
      nobody,
    ],
  ),
  [
    'drawings_v3/guess_records',
    'guess as Bob',
    () => set([...records, ids.bob], guessOf(ids.bob, true)),
    ['bob'],
  ],
  [
    'drawings_v3/guess_records',
    'guess as a stranger',
    () => set([...records, ids.eve], guessOf(ids.eve, false)),
    nobody,
  ],
  [
    'drawings_v3/guess_records',
    'guess without a game',
    () => set([...records, ids.bob], guessOf(ids.bob, true, 'none')),
    nobody,
  ],
  ['groups', 'open by its link', () => get('groups', 'group'), everybody],
  ['groups', 'list all', () => list(['groups']), nobody],
  ['groups', 'list public ones', () => list(['groups'], is('type', '==', 'public')), everybody],
  ['groups', "list Ada's", () => list(['groups'], is('memberIds', 'array-contains', ids.ada)), ['ada']],
  [
    'groups',
    'found a public one as a newcomer',
    () => set(['groups', 'new'], groupOf('public', 'new')),
    nobody,
  ],
  ['groups', 'rename as Ada', () => update(group, [['name'], 'Bats'], [['infoUpdatedBy'], ids.ada]), ['ada']],
  ['groups', 'name nothing', () => update(group, [['name'], ' '], [['infoUpdatedBy'], ids.ada]), nobody],
  ['groups', 'join as Eve', () => update(group, [['memberIds'], arrayUnion(ids.eve)]), ['eve']],
  ['groups', 'invite Eve', () => update(group, [['invitedIds'], arrayUnion(ids.eve)]), ['ada', 'bob']],
  [
    'groups',
    'remove Bob',
    () => update(group, [['memberIds'], [ids.ada]], [['bannedIds'], [ids.bob]]),
    ['ada'],
  ],
  ['groups', 'take it over', () => update(group, [['ownerIds'], [ids.bob]]), ['ada']],
  ['groups', 'leave it to nobody', () => update(group, [['ownerIds'], []]), nobody],
  ['groups', 'raise the streak', () => update(group, [['currentStreak'], 99]), nobody],
  ['groups', 'delete', () => remove(...group), ['ada']],
  [
    'groups',
    'close the chat for Bob',
    () => update(group, [['settings', 'chatMuteSettings', ids.bob], false]),
    ['bob'],
  ],
  ['groups', 'found one', () => found(100), ['eve']],
  ['groups', 'found one without paying', () => found(99), nobody],
  ['groups', 'found one with what no group has', () => found(100, { note: 'x' }), nobody],
  ['groups', 'invite thousands', () => update(group, [['invitedIds'], thousands]), nobody],
  ['groups/slots', 'buy a canvas', () => buyCanvas(canvasPrice), ['ada']],
  ['groups/slots', 'buy a canvas without paying', () => buyCanvas(canvasPrice - 1), nobody],
  ['groups/members', 'join', () => join({}), ['eve']],
  ['groups/members', 'join before everybody else', () => join({ joinedAt: new Timestamp(0) }), nobody],
  ['groups/members', 'raise points', () => update([...members, ids.bob], [['lifeTimePoints'], 99]), nobody],
  [
    'groups/members',
    'note a visit',
    () => update([...members, ids.bob], [['lastSeen'], serverTime()]),
    ['bob'],
  ],
  ['groups/members', 'rise alone', () => update([...members, ids.bob], [['role'], 'owner']), nobody],
  [
    'groups/invites',
    'invite without the list',
    () => set(['groups', 'group', 'invites', ids.eve], inviteOfEve()),
    nobody,
  ],
  [
    'groups/blocklist',
    'block without a reason',
    () => set(['groups', 'group', 'blocklist', ids.bob], {}),
    nobody,
  ],
  [
    'groups/members',
    'change since when Bob has his role',
    () => update([...members, ids.bob], [['roleChangedAt'], now]),
    nobody,
  ],
  ['matchmaking', 'look for somebody', () => lookForMatch({}), ['ada']],
  ['matchmaking', 'be matched already', () => lookForMatch({ matched: true }), nobody],
  ['matchmaking', 'name the game', () => lookForMatch({ gameId: 'game' }), nobody],
  ['matchmaking', 'look with a long name', () => lookForMatch({ drawingKey: 'x'.repeat(101) }), nobody],
  ['spotlight', 'show a drawing', () => showAround('drawing'), ['ada']],
  ['spotlight', 'show what nobody drew', () => showAround('none'), nobody],
  ['support_incidents', 'report', () => report({}), ['ada']],
  ['support_incidents', 'report at great length', () => report({ text: 'x'.repeat(50_000) }), nobody],
  ['events', 'see', () => get('events', 'event'), everybody],
  ['events/drawings', 'see', () => get('events', 'event', 'drawings', 'drawing'), everybody],
  ['daily_content', 'see', () => get('daily_content', 'today'), everybody],
  ['group_search', 'read past the search', () => get('group_search', 'group'), nobody],
  ['deletion_requests', 'ask past the page', () => set(['deletion_requests', ids.ada], {}), nobody],
  ['inbox', 'throw a message away', () => remove('inbox', 'news'), ['ada']],
  ['presence', 'see', () => get('presence', ids.ada), everybody],
  ['presence', 'write past the node', () => update(['presence', ids.ada], [['status'], 'offline']), nobody],
  ['push_tokens', 'read', () => get('push_tokens', 'phone'), nobody],
];

const is = (field: string, comparison: Filter['is'], value: string): Filter => ({
  field: [field],
  is: comparison,
  value,
});

function begin(change: object, opponentId = ids.eve, playerId = ids.ada): Act {
  const begun = { ...newGameData(playerId, opponentId, 'friends'), id: 'new' };
  return set(['games_v1', 'new'], {
    ...gameDataToJson(sentDrawing(begun, playerId, 'drawing', now)!),
    ...change,
  });
}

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

const pay = (playerId: string, price: number): Act =>
  update(['inventory', playerId], [['currency', 'coins'], increment(-price)]);

/** Eve has had the groups that cost nothing. */
const found =
  (price: number, change: WriteMap = {}): Act =>
  (phone) => {
    const record = newGroupRecord('new', ids.eve, { type: 'private', name: 'Bats' });
    return phone.documents
      .batch()
      .set(['groups', 'new'], { ...groupShape.write(record), ...change })
      .set(['groups', 'new', 'members', ids.eve], groupMemberShape.write(newGroupMember(ids.eve, 'owner')))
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

/** Whoever isn't in the game has no canvas there. */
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

const ahead = Timestamp.fromMillis(now.toMillis() + 7 * 24 * 3_600_000);

/** Bob's like of a message goes together with the one that tells of it. */
const unlike =
  (id: string): Act =>
  (phone) =>
    phone.documents
      .batch()
      .delete([...chat, 'liked'])
      .update([...chat, id], [[['m_likes', ids.bob], deleteField()]])
      .commit();

/** The way in which a level is completed. */
function rise(title: string): Act {
  return update(['users', ids.ada], [['level'], 1], [['title'], title]);
}

test.each(cases)('%s: %s', async (_collection, _what, act, allowed) => {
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
      documents.delete(['users', ids.ada, 'games', 'gameList']);
    });
    const answer = await act()(phones[person]).then(
      () => 'allowed',
      ({ code }: { code: string }) => code,
    );
    expect([person, answer]).toEqual([person, allowed.includes(person) ? 'allowed' : 'permission-denied']);
  }
});

test('a guess, once recorded, is neither changed nor deleted', async () => {
  const path = [...records, ids.bob];
  server.services.commits.run((documents) => documents.set(path, guessOf(ids.bob, false)));
  for (const act of [set(path, guessOf(ids.bob, true)), remove(...path)]) {
    await expect(act(phones.bob)).rejects.toMatchObject({ code: 'permission-denied' });
  }
});

test('refusals tell a stranger nothing about the size of a purse', async () => {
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

test('what is written about a guest or a removed player belongs to the step that made them so', async () => {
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
    // Would open the door again.
    ['eve', set(entry, groupBlockEntryShape.write({ ...kicked, type: 'rejected', blockedBy: undefined }))],
    ['eve', remove(...entry)],
    // Would bring one notice after the other.
    [
      'eve',
      set(invite, groupInviteShape.write({ playerId: bob, invitedBy: eve, role: 'member', invitedAt: now })),
    ],
  ];
  for (const [person, act] of attempts) {
    await expect(act(phones[person])).rejects.toMatchObject({ code: 'permission-denied' });
  }
});
