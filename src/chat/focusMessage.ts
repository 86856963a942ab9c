import type { CurrentChat } from './currentChat';
import { showMessageFocus } from './showMessageFocus';

/** Offers reactions and a reply to the message of this bubble. */
export function focusMessage(chat: CurrentChat['chat'], bubble: HTMLElement): void {
  const messageId = bubble.dataset.message ?? '';
  const item = chat.find(messageId);
  if (!item) return;
  showMessageFocus({
    bubble,
    isOwn: bubble.dataset.own !== undefined,
    current: item.message.reactions?.[chat.options.playerId],
    onReact: (reaction) => chat.add({ type: 'ReactEvent', messageId, reaction }),
    onReply: bubble.dataset.answerable === undefined ? undefined : () => replyToMessage(chat, bubble),
  });
}

export function replyToMessage(chat: CurrentChat['chat'], bubble: HTMLElement): void {
  chat.add({ type: 'ReplyEvent', to: chat.find(bubble.dataset.message ?? '') });
}
