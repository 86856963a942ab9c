import { BehaviorSubject, firstValueFrom, map, type Observable } from 'rxjs';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startTestServer, type TestServer } from '../../../server/testing/testServer';
import type { Backend } from '../../backend/Backend';
import { BackendError } from '../../backend/BackendError';
import type { Documents } from '../../backend/Documents';
import { memoryStorage } from '../../backend/storage';
import { Timestamp } from '../../backend/Timestamp';
import type { Box, ChatLogRecord } from '../../device/boxes';
import { type ChatMessage, chatMessageToJson } from '../../records/ChatMessage';
import { gameDataToJson, newGameData } from '../../records/GameData';
import { type GroupChatMessage, groupChatMessageToJson } from '../../records/groups/GroupChatMessage';
import { emptyGroupMember, groupMemberShape } from '../../records/groups/GroupMember';
import { GameChat } from './GameChat';
import { GroupChat } from './GroupChat';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

/** Replaces the phone's own storage. */
function newBox(): Pick<Box<ChatLogRecord>, 'watch' | 'put'> {
  const records = new BehaviorSubject<Readonly<Record<string, ChatLogRecord>>>({});
  return {
    watch: (key) => records.pipe(map((all) => all[key])),
    put: async (key, record) => records.next({ ...records.value, [key]: record }),
  };
}

async function newPlayer(storage = memoryStorage()) {
  const phone = await server.connect(storage);
  const { uid: id } = await phone.accounts.signInAnonymously();
  return { id, phone, storage, chat: new GameChat(phone.documents, id, newBox()) };
}

async function startChat() {
  const [ada, bo] = [await newPlayer(), await newPlayer()];
  const game = newGameData(ada.id, bo.id, 'friends');
  server.services.commits.run((documents) => documents.set(['games_v1', game.id], gameDataToJson(game)));
  return { ada, bo, gameId: game.id, read: (id: string) => stored(game.id, id) };
}

const stored = (gameId: string, id: string) =>
  server.services.commits.run((documents) => documents.get(['games_v1', gameId, 'chat', id]));

/** Stores a message directly, with the time that it has. */
const tell = (gameId: string, message: ChatMessage) =>
  server.services.commits.run((documents) =>
    documents.add(['games_v1', gameId, 'chat'], chatMessageToJson(message)),
  );

const text = (senderId: string, words: string, ago = 0): ChatMessage => ({
  type: 'text',
  senderId,
  time: Timestamp.fromMillis(Date.now() - ago),
  text: words,
});

/** Subscribes to a stream and returns its latest value. */
function follow<Value>(stream: Observable<Value>): { latest: Value | undefined } {
  const seen: { latest: Value | undefined } = { latest: undefined };
  stream.subscribe((value) => {
    seen.latest = value;
  });
  return seen;
}

const day = 24 * 3_600_000;

test('counts what others wrote in the last week, until it is read on any phone of the player', async () => {
  const { ada, bo, gameId } = await startChat();
  const mine = bo.chat.conversation(gameId);
  for (const ago of [8 * day, day]) tell(gameId, text(bo.id, 'Hello', ago));
  await mine.post(text(bo.id, 'Hello')).stored;
  await ada.chat.conversation(gameId).post(text(ada.id, 'Hi')).stored;
  const otherPhone = new GameChat(ada.phone.documents, ada.id, newBox());
  const counts = [ada.chat, otherPhone].map((chat) => follow(chat.chatLogUnreadStream(gameId)));
  await vi.waitFor(() => expect(counts).toEqual([{ latest: 2 }, { latest: 2 }]));

  const conversation = ada.chat.conversation(gameId);
  const [newest, older] = await firstValueFrom(conversation.messages('chat', 10));
  await conversation.markRead('chat', newest!);
  await vi.waitFor(() => expect(counts).toEqual([{ latest: 0 }, { latest: 0 }]));
  // A phone that has read less doesn't move the mark back.
  await otherPhone.conversation(gameId).markRead('chat', older!);
  await mine.post(text(bo.id, 'Still there?')).stored;
  await vi.waitFor(() => expect(counts).toEqual([{ latest: 1 }, { latest: 1 }]));
  const [last] = await firstValueFrom(conversation.messages('chat', 10));
  await conversation.markRead('chat', last!);
  await vi.waitFor(() => expect(counts).toEqual([{ latest: 0 }, { latest: 0 }]));
});

test("counts others' messages also below a hundred of the player's own", async () => {
  const { ada, bo, gameId } = await startChat();
  for (let ago = 0; ago < 3; ago++) tell(gameId, text(bo.id, 'Hello', day + ago));
  for (let ago = 0; ago < 250; ago++) tell(gameId, text(ada.id, 'Hi', ago));
  const unread = follow(ada.chat.chatLogUnreadStream(gameId));
  await vi.waitFor(() => expect(unread.latest).toBe(3));
});

test("reactions and likes of two players don't overwrite each other, and removing a like removes its announcement", async () => {
  const { ada, bo, gameId, read } = await startChat();
  const [hers, his] = [ada.chat.conversation(gameId), bo.chat.conversation(gameId)];
  const { id, stored } = hers.post({ ...text(ada.id, ''), type: 'drawing', drawingKey: 'd' } as ChatMessage);
  await stored;
  const list = follow(hers.messages('chat', 10));
  await hers.post(text(ada.id, 'First')).stored;
  await vi.waitFor(() => expect(list.latest).toHaveLength(1));
  const [first] = list.latest!;
  const about = (liker: string, words: string) => ({ ...text(liker, words), replyToId: id }) as ChatMessage;
  await Promise.all([hers.react(id, '👍'), his.react(id, '😂')]);
  await Promise.all([hers.like(id, about(ada.id, '1')), his.like(id, about(bo.id, '2'))]);
  // Unchanged messages stay the same objects, so that a long list only renders new ones.
  await vi.waitFor(() => expect(list.latest).toHaveLength(3));
  expect(list.latest).toContain(first);
  const { reactions, m_likes: likes } = read(id) as Record<string, Record<string, string>>;
  expect(reactions).toEqual({ [ada.id]: '👍', [bo.id]: '😂' });
  expect(read(likes![bo.id]!)).toMatchObject({ m_text: '2' });
  await his.unlike(id, likes![bo.id]!);
  await his.react(id, undefined);
  expect(read(id)).toMatchObject({ reactions: { [ada.id]: '👍' }, m_likes: { [ada.id]: likes![ada.id] } });
  expect(read(likes![bo.id]!)).toBeUndefined();
  // A reaction doesn't bring a deleted message back.
  await expect(hers.react(likes![bo.id]!, '👍')).rejects.toMatchObject({ code: 'not-found' });
});

test('a message of the game itself is sent again after a backend error, and shows once', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const ids: string[] = [];
  const answers = ['internal', 'internal', undefined, 'permission-denied'] as const;
  const set = async (path: readonly string[]) => {
    const code = answers[ids.push(path.at(-1)!) - 1];
    if (code) throw new BackendError(code, 'No');
  };
  const documents = { newId: () => `m${ids.length}`, set } as unknown as Documents;
  const chat = new GameChat(documents, 'ada', newBox());
  for (const drawing of ['one', 'two']) {
    const told = chat.sendGameDrawingMessage('game', drawing);
    await vi.runAllTimersAsync();
    await told;
  }
  expect(ids).toEqual(['m0', 'm0', 'm0', 'm3']);
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('a message that arrives late is unread, and shows below those written in the meantime', async () => {
  const { ada, bo, gameId } = await startChat();
  const [hers, his] = [ada.chat.conversation(gameId), bo.chat.conversation(gameId)];
  const [unread, list] = [follow(bo.chat.chatLogUnreadStream(gameId)), follow(hers.messages('chat', 10))];
  const words = () => list.latest?.map(({ message }) => 'text' in message && message.text);
  await vi.waitFor(() => expect([unread.latest, list.latest]).toEqual([0, []]));
  // Written an hour ago, as if the phone had been offline since.
  const late = text(ada.id, 'From the tunnel', 3_600_000);
  await his.post(text(bo.id, 'Hello?')).stored;
  const [read] = await firstValueFrom(his.messages('chat', 10));
  await his.markRead('chat', read!);
  const { stored } = hers.post(late);
  await vi.waitFor(() => expect(words()).toEqual(['From the tunnel', 'Hello?']));
  await stored;
  expect(words()).toEqual(['From the tunnel', 'Hello?']);
  await vi.waitFor(() => expect(unread.latest).toBe(1));
});

test('a message shows at once, is pending until it has arrived, and survives closing the game', async () => {
  const { ada, gameId } = await startChat();
  const conversation = ada.chat.conversation(gameId);
  const list = follow(conversation.messages('chat', 10));
  await vi.waitFor(() => expect(list.latest).toEqual([]));
  const first = conversation.post(text(ada.id, 'One'));
  await Promise.resolve();
  await vi.waitFor(() => expect(list.latest).toMatchObject([{ id: first.id }]));
  const arrival = conversation.arrival(first.id);
  expect(arrival).toBeDefined();
  await arrival;
  expect([conversation.arrival(first.id), stored(gameId, first.id)]).toMatchObject([
    undefined,
    { m_text: 'One' },
  ]);

  const last = conversation.post(text(ada.id, 'Two'));
  const cut = expect(last.stored).rejects.toMatchObject({ code: 'unavailable' });
  ada.phone.close();
  await cut;
  const again: Backend = await server.connect(ada.storage);
  await again.documents.pendingWrites(['games_v1', gameId, 'chat', last.id]);
  await vi.waitFor(() => expect(stored(gameId, last.id)).toMatchObject({ m_text: 'Two' }));
  const all = await again.documents.query({ collection: ['games_v1', gameId, 'chat'] });
  expect(all).toHaveLength(2);
});

test('a member sees texts and events since joining, and only those of others count as unread', async () => {
  const [ada, bo] = [await newPlayer(), await newPlayer()];
  const joinedAt = Timestamp.fromMillis(Date.now() - 2 * day);
  const at = (ago: number) => ({ time: Timestamp.fromMillis(Date.now() - ago), reactions: undefined });
  const lines: Readonly<Record<string, GroupChatMessage>> = {
    before: { ...at(3 * day), type: 'text', senderId: bo.id, text: 'Old', replyToMessageId: undefined },
    added: {
      time: joinedAt,
      reactions: undefined,
      type: 'groupPlayerAdded',
      inviterId: bo.id,
      inviteeId: ada.id,
    },
    promoted: { ...at(1.5 * day), type: 'groupPlayerPromotedToModerator', playerId: ada.id },
    hers: { ...at(day), type: 'text', senderId: ada.id, text: 'Hi', replyToMessageId: undefined },
    joined: { ...at(day / 2), type: 'groupPlayerJoined', playerId: bo.id },
    his: { ...at(0), type: 'text', senderId: bo.id, text: 'Hello', replyToMessageId: undefined },
    race: { ...at(0), type: 'weeklyRaceStarted' },
  };
  server.services.commits.run((documents) => {
    documents.set(['groups', 'g'], { memberIds: [ada.id, bo.id] });
    documents.set(['groups', 'g', 'members', ada.id], {
      ...groupMemberShape.write({ ...emptyGroupMember, playerId: ada.id }),
      joinedAt,
    });
    for (const [id, line] of Object.entries(lines)) {
      documents.set(['groups', 'g', 'group_chat', id], groupChatMessageToJson(line));
    }
  });
  const chat = new GroupChat(ada.phone.documents, ada.id, newBox());
  const conversation = chat.conversation('g');
  const seen = follow(conversation.messages('chat', 10));
  const counts = [follow(chat.groupUnreadStream('g')), follow(conversation.unread('updates'))];
  await vi.waitFor(() => {
    expect(seen.latest?.map(({ id }) => id)).toEqual(['his', 'joined', 'hers', 'promoted', 'added']);
    expect(counts).toEqual([{ latest: 1 }, { latest: 1 }]);
  });
  const [news] = await firstValueFrom(conversation.messages('updates', 10));
  await conversation.markRead('updates', news!);
  await vi.waitFor(() => expect(counts).toEqual([{ latest: 1 }, { latest: 0 }]));
  // The first list is complete, so nothing vanishes when it replaces a shorter one.
  const first = await firstValueFrom(conversation.messages('chat', 11));
  expect(first.map(({ id }) => id)).toEqual(['his', 'joined', 'hers', 'promoted', 'added']);
  // More texts may follow after the last one of a full list, so older events stay hidden until those are loaded.
  const short = follow(conversation.messages('chat', 2));
  await vi.waitFor(() => expect(short.latest?.map(({ id }) => id)).toEqual(['his', 'joined', 'hers']));
  // Players who aren't members have no day of joining and see nothing.
  const stranger = new GroupChat(bo.phone.documents, bo.id, newBox());
  await expect(firstValueFrom(stranger.conversation('g').messages('chat', 10))).rejects.toThrow('no member');
});
