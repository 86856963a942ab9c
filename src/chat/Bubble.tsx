import { type CSSProperties, type ReactNode, useRef } from 'react';
import type { AnyMessage, ChatItem } from '../registry/contracts/Conversation';
import { SoundButton } from '../ui/buttons/SoundButton';
import { ellipsize } from '../ui/text';
import styles from './Bubble.module.css';
import { useChat } from './currentChat';
import { formatMessageTime } from './messageTimes';
import { QuotedMessage } from './QuotedMessage';
import { Reactions } from './Reactions';
import { showMessageFocus } from './showMessageFocus';
import { useIsOnItsWay } from './useIsOnItsWay';
import { useLongPress } from './useLongPress';
import { useName } from './useNames';
import { useSwipe } from './useSwipe';

interface BubbleProps {
  readonly item: ChatItem<AnyMessage>;
  readonly senderId: string;
  /** The message that this one answers. */
  readonly replyToId?: string;
  /** Can be answered. */
  readonly canReply?: boolean;
  readonly children: ReactNode;
}

const longestName = 14;

/** What a player says. Held, it takes a reaction; pulled to the right, an answer. */
export function Bubble({ item, senderId, replyToId, canReply, children }: BubbleProps) {
  const { chat, colorOf } = useChat();
  const name = useName(senderId);
  const row = useRef<HTMLDivElement>(null);
  const bubble = useRef<HTMLDivElement>(null);
  const { playerId } = chat.options;
  const { id, message } = item;
  const isOwn = senderId === playerId;
  const isOnItsWay = useIsOnItsWay(id, isOwn);

  const reply = canReply ? () => chat.add({ type: 'ReplyEvent', to: item }) : undefined;
  const focus = () =>
    showMessageFocus({
      bubble: bubble.current!,
      isOwn,
      current: message.reactions?.[playerId],
      onReact: (reaction) => chat.add({ type: 'ReactEvent', messageId: id, reaction }),
      onReply: reply,
    });
  useSwipe(row, reply);
  useLongPress(bubble, focus);

  return (
    <div ref={row} className={styles.row} data-own={isOwn || undefined}>
      {canReply && (
        <svg className={styles.arrow} viewBox="0 0 24 24" aria-hidden>
          <path d="M10 5 4 11l6 6M4.5 11H14a6 6 0 0 1 6 6v1.5" />
        </svg>
      )}
      <div
        ref={bubble}
        className={styles.bubble}
        data-own={isOwn || undefined}
        style={{ '--sender': colorOf(senderId) } as CSSProperties}
      >
        <div className={styles.head}>
          <b>{ellipsize(name, longestName)}</b>
          <time>{isOnItsWay ? 'Sending…' : formatMessageTime(message.time.toDate())}</time>
        </div>
        {replyToId && <QuotedMessage messageId={replyToId} />}
        <div className={styles.words}>{children}</div>
        <Reactions reactions={message.reactions} />
        <SoundButton className={styles.more} label={`React to the message of ${name}`} onTap={focus}>
          …
        </SoundButton>
      </div>
    </div>
  );
}
