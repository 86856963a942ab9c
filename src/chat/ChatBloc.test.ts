import { Subject } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { Timestamp } from '../backend/Timestamp';
import type { ChatItem, ChatTab, Conversation } from '../registry/contracts/Conversation';
import { ChatBloc } from './ChatBloc';

const itemsOf = (count: number): ChatItem[] =>
  Array.from({ length: count }, (_, index) => ({
    id: String(count - index),
    message: { type: 'text', time: Timestamp.fromMillis(count - index) },
  }));

test('a long chat reconnects without losing its older messages', async () => {
  const asked: { readonly count: number; readonly answer: Subject<readonly ChatItem[]> }[] = [];
  const messages = (tab: ChatTab, count: number) => {
    const answer = new Subject<readonly ChatItem[]>();
    if (tab === 'chat') asked.push({ count, answer });
    return answer;
  };
  const conversation = { messages, markRead: async () => {}, arrival: () => undefined };
  const chat = new ChatBloc({
    id: 'game',
    playerId: 'ada',
    conversation: conversation as unknown as Conversation<ChatItem['message']>,
    kinds: {},
    newText: () => itemsOf(1)[0]!.message,
    newLike: async () => itemsOf(1)[0]!.message,
    likesOf: () => undefined,
    isOpen: () => true,
  });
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
