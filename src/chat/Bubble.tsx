import type { CSSProperties, ReactNode } from 'react';
import type { AnyMessage, ChatItem } from '../registry/contracts/Conversation';
import { longTimeOfDay } from '../state/calendar';
import { ellipsize } from '../ui/text';
import styles from './Bubble.module.css';
import { useChat } from './currentChat';
import { focusMessage } from './focusMessage';
import { QuotedMessage } from './QuotedMessage';
import { Reactions } from './Reactions';
import { useIsSending } from './useIsSending';
import { useName } from './useNames';

interface BubbleProps {
  readonly item: ChatItem<AnyMessage>;
  readonly senderId: string;
  /** The message that this one replies to. */
  readonly replyToId?: string;
  /** True if players can reply to this message. */
  readonly canReply?: boolean;
  readonly children: ReactNode;
}

const maxNameLength = 14;

/** A message by a player. `useMessageGestures` reads its data attributes when it is pressed or pulled. */
export function Bubble({ item, senderId, replyToId, canReply, children }: BubbleProps) {
  const { chat, colorOf } = useChat();
  const name = useName(senderId);
  const { id, message } = item;
  const isOwn = senderId === chat.options.playerId;
  const isOnItsWay = useIsSending(id, isOwn);
  return (
    <div className={styles.row} data-own={isOwn || undefined}>
      <div
        className={styles.bubble}
        data-message={id}
        data-own={isOwn || undefined}
        data-answerable={canReply || undefined}
        data-reacted={Object.keys(message.reactions ?? {}).length > 0 || undefined}
        style={{ '--sender': colorOf(senderId) } as CSSProperties}
      >
        <div className={styles.head}>
          <b>{ellipsize(name, maxNameLength)}</b>
          <time>{isOnItsWay ? 'Sending…' : longTimeOfDay(message.time.toDate())}</time>
        </div>
        {replyToId && <QuotedMessage messageId={replyToId} />}
        <div className={styles.words}>{children}</div>
        <Reactions reactions={message.reactions} />
        <button
          type="button"
          className={styles.more}
          aria-label={`React to the message of ${name}`}
          onClick={({ currentTarget }) => focusMessage(chat, currentTarget.parentElement!)}
        >
          …
        </button>
      </div>
    </div>
  );
}
