import { BehaviorSubject, Subject } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { Timestamp } from '../backend/Timestamp';
import type { ChatItem, ChatTab, Conversation } from '../registry/contracts/Conversation';
import { ChatBloc } from './ChatBloc';

const itemsOf = (count: number): ChatItem[] =>
  Array.from({ length: count }, (_, index) => ({
    id: String(count - index),
    message: { type: 'text', time: Timestamp.fromMillis(count - index) },
  }));

const chatOf = (conversation: object) =>
  new ChatBloc({
    id: 'game',
    playerId: 'ada',
    conversation: {
      markRead: async () => {},
      arrival: () => undefined,
      ...conversation,
    } as unknown as Conversation<ChatItem['message']>,
    kinds: {},
    newText: () => itemsOf(1)[0]!.message,
    newLike: async ({ message }) => message,
    likesOf: () => undefined,
    isOpen: () => true,
  });

test('a long chat reconnects without losing its older messages', async () => {
  const asked: { readonly count: number; readonly answer: Subject<readonly ChatItem[]> }[] = [];
  const messages = (tab: ChatTab, count: number) => {
    const answer = new Subject<readonly ChatItem[]>();
    if (tab === 'chat') asked.push({ count, answer });
    return answer;
  };
  const chat = chatOf({ messages });
  asked[0]!.answer.next(itemsOf(100));
  chat.add({ type: 'OlderWantedEvent', tab: 'chat' });
  await vi.waitFor(() => expect(asked).toHaveLength(2));
  asked[1]!.answer.next(itemsOf(150));
  vi.spyOn(console, 'error').mockReturnValueOnce();
  asked[1]!.answer.error(new Error('The line is cut'));
  chat.add({ type: 'TryAgainEvent' });
  await vi.waitFor(() => expect(asked).toHaveLength(3));
  asked[2]!.answer.next(itemsOf(asked[2]!.count).slice(0, 151));
  expect(chat.state.chat).toMatchObject({ hasFailed: false, items: { length: 151 } });
  await chat.close();
});

test('a like counts although somebody whom it names takes theirs back at the same moment', async () => {
  const [before, after] = [itemsOf(1), itemsOf(1)];
  const items = new BehaviorSubject<readonly ChatItem[]>(before);
  const like = vi.fn(async (_id: string, announcement: ChatItem['message']) => {
    if (announcement === after[0]!.message) return;
    items.next(after);
    throw new Error('Refused');
  });
  const chat = chatOf({ messages: () => items, like });
  chat.add({ type: 'LikeEvent', messageId: '1' });
  await vi.waitFor(() => expect(like).toHaveResolved());
  await chat.close();
});
