import { useEffect, useState } from 'react';
import type { AnyMessage, ChatItem } from '../registry/contracts/Conversation';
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
  const [found, setFound] = useState<ChatItem<AnyMessage>>();
  const known = chat.find(messageId) ?? (found?.id === messageId ? found : undefined);
  const isUnknown = known === undefined;
  useEffect(() => {
    if (!isUnknown) return;
    let isHere = true;
    chat.options.conversation.fetchMessage(messageId).then(
      (item) => isHere && setFound(item),
      // The message may have been deleted, and a reply can name any id.
      () => {},
    );
    return () => {
      isHere = false;
    };
  }, [chat, messageId, isUnknown]);
  return known;
}
