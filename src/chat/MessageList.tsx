import { useVirtualizer } from '@tanstack/react-virtual';
import {
  type CSSProperties,
  memo,
  type Ref,
  type RefObject,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import type { AnyMessage, ChatItem, ChatTab } from '../registry/contracts/Conversation';
import { daysAgo } from '../state/calendar';
import { listen } from '../state/listen';
import { useBloc } from '../state/useBloc';
import { nextFrame } from '../state/waits';
import { SoundButton } from '../ui/buttons/SoundButton';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import { prefersReducedMotion } from '../ui/motion/prefersReducedMotion';
import { picture } from '../ui/pictures/picture';
import { scaleToScreen } from '../ui/units';
import { useToday } from '../ui/useToday';
import type { ChatList } from './ChatBloc';
import { useChat } from './currentChat';
import { focusMessage, replyToMessage } from './focusMessage';
import { kindOf } from './MessageKind';
import styles from './MessageList.module.css';
import { dayLabel } from './messageTimes';
import { useMessageGestures } from './useMessageGestures';

export interface MessageListHandle {
  /** Scrolls to the newest message. */
  showNewest(): void;
}

interface MessageListProps {
  readonly ref?: Ref<MessageListHandle>;
  readonly tab: ChatTab;
}

interface Row {
  readonly item: ChatItem<AnyMessage>;
  /** The first message of a day has the date above it. */
  readonly beginsDay: boolean;
  /** When the message arrived. Undefined if it was there when the chat was opened. */
  readonly cameAt?: number;
}

/** Loads older messages when only this many rows are left above. */
const preloadRows = 15;
/** Design pixels. The list follows new messages if it is at most this far from its end. */
const followDistance = 80;
/** Over more rows than this the list jumps and doesn't scroll smoothly, which would take too long. */
const maxSmoothRows = 30;

/** The arrow beside a message that is pulled for a reply. */
const arrow = { '--arrow': `url("${picture('icons/reply')}")` } as CSSProperties;

/** The messages of one tab, starting at the newest one. Only visible ones are rendered. */
export function MessageList({ ref, tab }: MessageListProps) {
  const { chat } = useChat();
  const messages = useBloc(chat, (state) => state[tab]);
  const { items, hasFailed } = messages;
  const rows = useRows(messages, tab);
  const scroller = useRef<HTMLDivElement>(null);
  const { kinds } = chat.options;
  const [isCalm] = useState(prefersReducedMotion);
  const list = useVirtualizer({
    count: rows.length,
    getScrollElement: () => scroller.current,
    estimateSize: (index) => {
      const { item, beginsDay } = rows[index]!;
      return scaleToScreen(kindOf(kinds, item.message)!.height(item.message) + (beginsDay ? 32 : 0));
    },
    getItemKey: (index) => rows[index]!.item.id,
    paddingStart: scaleToScreen(10),
    paddingEnd: scaleToScreen(14),
    overscan: 4,
    anchorTo: 'end',
    followOnAppend: isCalm ? 'instant' : 'smooth',
    scrollEndThreshold: scaleToScreen(followDistance),
    directDomUpdates: true,
    directDomUpdatesMode: 'position',
    useFlushSync: false,
  });
  useImperativeHandle(
    ref,
    () => ({
      // Waits until the input bar has shrunk to one line again, since that would stop the scrolling.
      showNewest: async () => {
        await nextFrame();
        await nextFrame();
        list.scrollToEnd({ behavior: isCalm ? 'instant' : 'smooth' });
      },
    }),
    [list, isCalm],
  );

  const isKnown = rows.length > 0;
  useLayoutEffect(() => {
    if (isKnown) list.scrollToEnd({ behavior: 'instant' });
  }, [list, isKnown]);

  useMessageGestures(
    scroller,
    {
      onHold: (bubble) => focusMessage(chat, bubble),
      onPull: (bubble) => replyToMessage(chat, bubble),
    },
    items !== undefined,
  );

  useStableEnd(scroller, items !== undefined);
  useSlideUp(scroller, rows.at(-1)?.cameAt);

  const drawn = list.getVirtualItems();
  const highest = drawn[0]?.index ?? 0;
  useEffect(() => {
    if (isKnown && highest < preloadRows) chat.add({ type: 'OlderWantedEvent', tab });
  }, [chat, tab, highest, isKnown]);

  useTarget((id) => {
    const index = rows.findIndex(({ item }) => item.id === id);
    if (index < 0) return;
    const isFar = Math.abs(index - highest) > maxSmoothRows;
    list.scrollToIndex(index, { align: 'center', behavior: isFar || isCalm ? 'instant' : 'smooth' });
  });

  if (!items) {
    return (
      <div className={styles.waiting}>
        {hasFailed ? (
          <SoundButton className={styles.again} onTap={() => chat.add({ type: 'TryAgainEvent' })}>
            The messages can't be shown. Tap to try again.
          </SoundButton>
        ) : (
          <LoadingSpinner />
        )}
      </div>
    );
  }
  return (
    <div className={styles.window} data-moving={list.isScrolling || undefined}>
      <div ref={scroller} className={styles.scroller} style={arrow} role="log" aria-label="Messages">
        <div className={styles.stream}>
          <div ref={list.containerRef} className={styles.rows}>
            {drawn.map(({ key, index }) => (
              <div key={key} ref={list.measureElement} data-index={index} className={styles.row}>
                <RowView row={rows[index]!} />
              </div>
            ))}
          </div>
        </div>
      </div>
    </div>
  );
}

/** Returns the rows, oldest first. */
function useRows({ items, isWhole }: ChatList<AnyMessage>, tab: ChatTab): readonly Row[] {
  const { kinds, beginning } = useChat().chat.options;
  const before = useRef<ReadonlyMap<string, Row>>(new Map());
  return useMemo(() => {
    if (!items) return [];
    const shown = items.filter(({ message }) => kindOf(kinds, message)).reverse();
    const first = isWhole && tab === 'chat' ? beginning?.(shown[0]?.message) : undefined;
    if (first) shown.unshift({ id: '', message: first });
    const rows = shown.map((item, index): Row => {
      const time = item.message.time.toDate();
      const older = shown[index - 1]?.message.time.toDate();
      const beginsDay = !older || daysAgo(older, time) !== 0;
      const known = before.current.get(item.id);
      if (known && known.item === item && known.beginsDay === beginsDay) return known;
      const isNew = !known && before.current.size > 0 && index === shown.length - 1;
      return { item, beginsDay, cameAt: isNew ? performance.now() : known?.cameAt };
    });
    before.current = new Map(rows.map((row) => [row.item.id, row]));
    return rows;
  }, [items, isWhole, tab, kinds, beginning]);
}

/** Milliseconds for which a message counts as new. A row that scrolls into view later isn't animated. */
const newTime = 500;

const RowView = memo(function RowView({ row: { item, beginsDay, cameAt } }: { readonly row: Row }) {
  const { kinds } = useChat().chat.options;
  const { View } = kindOf(kinds, item.message)!;
  const [isNew] = useState(() => cameAt !== undefined && performance.now() - cameAt < newTime);
  return (
    <>
      {beginsDay && <Day of={item.message} />}
      <div className={isNew ? styles.new : undefined}>
        <View item={item} />
      </div>
    </>
  );
});

const Day = ({ of: { time } }: { readonly of: AnyMessage }) => (
  <h3 className={styles.day}>{dayLabel(time.toDate(), useToday())}</h3>
);

/** Calls `show` once for each message to scroll to. */
function useTarget(show: (messageId: string) => void): void {
  const target = useBloc(useChat().chat, (state) => state.target);
  const showLatest = useEffectEvent(show);
  useEffect(() => {
    if (target) showLatest(target.id);
  }, [target]);
}

/** Keeps the lowest visible message in place when the keyboard or the reply preview makes the list shorter. */
function useStableEnd(scroller: RefObject<HTMLElement | null>, isThere: boolean): void {
  useLayoutEffect(() => {
    const element = scroller.current;
    if (!isThere || !element) return;
    let height = element.clientHeight;
    let lowest = element.scrollTop + height;
    const note = () => {
      // If the height has changed, the browser has scrolled and not the player.
      if (element.clientHeight === height) lowest = element.scrollTop + height;
    };
    const observer = new ResizeObserver(() => {
      if (element.clientHeight === height) return;
      height = element.clientHeight;
      element.scrollTop = lowest - height;
    });
    observer.observe(element);
    const release = listen(element, { scroll: note }, { passive: true });
    return () => {
      observer.disconnect();
      release();
    };
  }, [scroller, isThere]);
}

/** Lets the messages of a short chat slide up for a new one. A long chat scrolls. */
function useSlideUp(scroller: RefObject<HTMLElement | null>, cameAt: number | undefined): void {
  useLayoutEffect(() => {
    const element = scroller.current;
    const rows = element?.querySelector(`.${styles.rows}`);
    const height = rows?.lastElementChild?.clientHeight;
    if (!cameAt || !element || !height || element.scrollHeight > element.clientHeight) return;
    if (!prefersReducedMotion()) {
      rows.animate({ translate: [`0 ${height}px`, '0 0'] }, { duration: 200, easing: 'ease-out' });
    }
  }, [scroller, cameAt]);
}
