import type { ChatTab } from '../registry/contracts/Conversation';
import { useBloc, useStream } from '../state/useBloc';
import { playSound } from '../ui/playSound';
import styles from './ChatTabs.module.css';
import { useChat } from './currentChat';
import { countText, useUnread } from './UnreadBadge';

const tabs: readonly { readonly tab: ChatTab; readonly title: string }[] = [
  { tab: 'chat', title: 'Chat' },
  { tab: 'updates', title: 'Game Updates' },
];

export function ChatTabs() {
  const { chat } = useChat();
  const selected = useBloc(chat, ({ tab }) => tab);
  return (
    <div className={styles.tabs} role="tablist" data-selected={selected}>
      {tabs.map(({ tab, title }) => (
        <button
          key={tab}
          type="button"
          role="tab"
          aria-selected={tab === selected}
          onClick={() => {
            playSound('audio/button_sound.mp3');
            chat.add({ type: 'TabSelectedEvent', tab });
          }}
        >
          {title}
          {tab !== selected && <News tab={tab} />}
        </button>
      ))}
    </div>
  );
}

/** How much was written, or only that something has happened. */
function News({ tab }: { readonly tab: ChatTab }) {
  const { conversation } = useChat().chat.options;
  const count = useStream(useUnread(conversation, tab), 0);
  if (count < 1) return null;
  return tab === 'chat' ? (
    <b className={styles.count}>{countText(count)}</b>
  ) : (
    <b className={styles.dot} role="img" aria-label="News" />
  );
}
