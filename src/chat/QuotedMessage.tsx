import type { AnyMessage, ChatItem } from '../registry/contracts/Conversation';
import { useBloc } from '../state/useBloc';
import { useLoaded } from '../state/useLoaded';
import { SoundButton } from '../ui/buttons/SoundButton';
import { useChat } from './currentChat';
import { kindOf } from './MessageKind';
import styles from './QuotedMessage.module.css';
import { ReplyPreview } from './ReplyPreview';

/** The message that another one replies to. A tap scrolls to it. */
export function QuotedMessage({ messageId }: { readonly messageId: string }) {
  const { chat } = useChat();
  const item = useMessage(messageId);
  const kind = item && kindOf(chat.options.kinds, item.message);
  const quote = kind?.quote?.(item!.message);
  if (!kind || !quote) return null;
  return (
    <SoundButton
      className={styles.quote}
      onTap={() => chat.add({ type: 'FindMessageEvent', messageId, tab: kind.tab })}
    >
      <ReplyPreview quote={quote} />
    </SoundButton>
  );
}

function useMessage(messageId: string): ChatItem<AnyMessage> | undefined {
  const { chat } = useChat();
  const known = useBloc(chat, () => chat.find(messageId));
  const fetch = async () => {
    // The message may have been deleted, and a reply can name any id.
    return known ? undefined : chat.options.conversation.fetchMessage(messageId).catch(() => undefined);
  };
  const fetched = useLoaded(fetch, known ? '' : messageId);
  return known ?? fetched;
}
