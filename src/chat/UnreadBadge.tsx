import { type Ref, useMemo } from 'react';
import type { Observable } from 'rxjs';
import type { AnyMessage, ChatTab, Conversation } from '../registry/contracts/Conversation';
import { useStream } from '../state/useBloc';
import styles from './UnreadBadge.module.css';

const maxCount = 99;
export const countText = (count: number): string => (count > maxCount ? `${maxCount}+` : String(count));

export const useUnread = (conversation: Conversation<AnyMessage>, tab: ChatTab): Observable<number> =>
  useMemo(() => conversation.unread(tab), [conversation, tab]);

/** Shows the number of unread messages in the corner of a button. Subscribes only while it is mounted. */
export const UnreadBadge = ({ counts }: { readonly counts: Observable<number> }) => (
  <CountBadge count={useStream(counts, 0)} />
);

interface CountBadgeProps {
  readonly ref?: Ref<HTMLSpanElement>;
  readonly count: number;
}

export function CountBadge({ ref, count }: CountBadgeProps) {
  if (count < 1) return null;
  const text = countText(count);
  return (
    <span ref={ref} className={styles.badge} role="img" aria-label={`${text} unread`}>
      {text}
    </span>
  );
}
