import { type CSSProperties, type ReactNode, useEffect, useId, useLayoutEffect, useRef } from 'react';
import type { AnyMessage } from '../registry/contracts/Conversation';
import { useBloc } from '../state/useBloc';
import { tabPanel } from '../ui/frame/TabList';
import { useInSight } from '../ui/navigation/pageHooks';
import { preloadInTurn } from '../ui/pictures/picture';
import { reactionPictures } from '../ui/pictures/reactionPicture';
import { useKeyboardHeight } from '../ui/useKeyboardHeight';
import type { ChatBloc } from './ChatBloc';
import { ChatTabs } from './ChatTabs';
import styles from './ChatView.module.css';
import { type CurrentChat, CurrentChatContext, useChat } from './currentChat';
import { InputBar } from './InputBar';
import { kindOf } from './MessageKind';
import { MessageList, type MessageListHandle } from './MessageList';
import { ReplyPreview } from './ReplyPreview';

interface ChatViewProps<Message extends AnyMessage> {
  readonly chat: ChatBloc<Message>;
  readonly colorOf: (playerId: string) => string;
  /** Stays visible above the messages. */
  readonly above?: ReactNode;
  /** Shown until the first message. */
  readonly silence?: ReactNode;
}

/** Both tabs of a chat and the input bar. The page adds its own header above. */
export function ChatView<Message extends AnyMessage>({
  chat,
  colorOf,
  above,
  silence,
}: ChatViewProps<Message>) {
  const { tab, chat: talk } = useBloc(chat);
  const tabsId = useId();
  const list = useRef<MessageListHandle>(null);
  const keyboard = useKeyboardHeight();
  const input = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    // The browser scrolls the page to the input field when the keyboard opens. The layout has made room for it
    // already, so undo that.
    if (keyboard > 0 && input.current?.contains(document.activeElement)) document.body.scrollTo(0, 0);
  }, [keyboard]);
  const inSight = useInSight();
  useEffect(() => chat.add({ type: 'SightEvent', inSight }), [chat, inSight]);
  useEffect(() => void preloadInTurn(reactionPictures), []);
  // The components below only use what all messages have in common, so one context type serves every chat.
  const current = useRef<CurrentChat>(undefined);
  current.current ??= { chat: chat as unknown as CurrentChat['chat'], colorOf };
  const isSilent = tab === 'chat' && silence !== undefined && talk.items?.length === 0;
  return (
    <CurrentChatContext value={current.current}>
      <div className={styles.chat} style={keyboard > 0 ? keyboardStyle(keyboard) : undefined}>
        <ChatTabs id={tabsId} />
        <div className={styles.panel} {...tabPanel(tabsId, tab)}>
          {!isSilent && above}
          {isSilent ? silence : <MessageList key={tab} ref={list} tab={tab} />}
          {/* Hidden and not unmounted, so that a typed text survives a look at the other tab. */}
          <div ref={input} className={styles.input} hidden={tab !== 'chat'}>
            <ReplyBar />
            <InputBar onSent={() => list.current?.showNewest()} />
          </div>
        </div>
      </div>
    </CurrentChatContext>
  );
}

/** The keyboard covers the phone's lower safe area. */
const keyboardStyle = (height: number) => ({ paddingBottom: height, '--bar-bottom': '0px' }) as CSSProperties;

function ReplyBar() {
  const { chat } = useChat();
  const replyTo = useBloc(chat, (state) => state.replyTo);
  const quote = replyTo && kindOf(chat.options.kinds, replyTo.message)?.quote?.(replyTo.message);
  if (!quote) return null;
  return (
    <div key={replyTo.id} className={styles.answered}>
      <ReplyPreview quote={quote} onClose={() => chat.add({ type: 'ReplyEvent', to: undefined })} />
    </div>
  );
}
