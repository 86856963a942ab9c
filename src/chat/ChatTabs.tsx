import type { ChatTab } from '../registry/contracts/Conversation';
import { useBloc, useStream } from '../state/useBloc';
import { SegmentTabs } from '../ui/frame/SegmentTabs';
import styles from './ChatTabs.module.css';
import { useChat } from './currentChat';
import { countText, useUnread } from './UnreadBadge';

const tabs = [
  { key: 'chat', title: 'Chat' },
  { key: 'updates', title: 'Game Updates' },
] as const satisfies readonly { key: ChatTab; title: string }[];

export function ChatTabs({ id }: { readonly id: string }) {
  const { chat } = useChat();
  return (
    <SegmentTabs
      id={id}
      tabs={tabs}
      selected={useBloc(chat, ({ tab }) => tab)}
      onSelect={(tab) => chat.add({ type: 'TabSelectedEvent', tab })}
      markOf={(tab) => <UnreadMark tab={tab} />}
    />
  );
}

/** Number of unread messages, or a dot for game updates. */
function UnreadMark({ tab }: { readonly tab: ChatTab }) {
  const { conversation } = useChat().chat.options;
  const count = useStream(useUnread(conversation, tab), 0);
  if (count < 1) return null;
  return tab === 'chat' ? (
    <b className={styles.count}>{countText(count)}</b>
  ) : (
    <b className={styles.dot} role="img" aria-label="News" />
  );
}
