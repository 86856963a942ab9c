import type { CSSProperties, ReactNode } from 'react';
import type { AnyMessage, ChatItem } from '../registry/contracts/Conversation';
import { longTimeOfDay } from '../state/calendar';
import { SoundButton } from '../ui/buttons/SoundButton';
import { LongText } from '../ui/frame/LongText';
import { prefersReducedMotion } from '../ui/motion/prefersReducedMotion';
import { picture } from '../ui/pictures/picture';
import styles from './ActivityCard.module.css';
import { useChat } from './currentChat';

interface ActivityCardProps {
  readonly item: ChatItem<AnyMessage>;
  /** Name of the player who did this. */
  readonly name?: string;
  readonly color?: string;
  /** Shown on the left, in a size of 140 x 145 design pixels. */
  readonly media: ReactNode;
  readonly onMediaTap?: () => void;
  /** Says who likes the drawing. Without it the buttons to like and reply are hidden. */
  readonly likeText?: string;
  readonly children: ReactNode;
}

/** An update with a picture. For drawings it has buttons to like and reply. */
export function ActivityCard({
  item,
  name,
  color,
  media,
  onMediaTap,
  likeText,
  children,
}: ActivityCardProps) {
  return (
    <article className={styles.card} style={{ '--sender': color } as CSSProperties}>
      <div className={styles.top} data-footed={likeText !== undefined || undefined}>
        {onMediaTap ? (
          <SoundButton className={styles.media} label="Look at the drawing" onTap={onMediaTap}>
            {media}
          </SoundButton>
        ) : (
          <div className={styles.media}>{media}</div>
        )}
        <div className={styles.side}>
          <div className={styles.head}>
            <b>
              <LongText>{name}</LongText>
            </b>
            <time>{longTimeOfDay(item.message.time.toDate())}</time>
          </div>
          <div className={styles.body}>{children}</div>
        </div>
      </div>
      {likeText !== undefined && <Footer item={item} likeText={likeText} />}
    </article>
  );
}

function Footer({ item, likeText }: { readonly item: ChatItem<AnyMessage>; readonly likeText: string }) {
  const { chat } = useChat();
  const { playerId, likesOf } = chat.options;
  const isLiked = Boolean(likesOf(item.message)?.[playerId]);
  return (
    <div className={styles.foot}>
      <SoundButton
        label="Like"
        pressed={isLiked}
        className={styles.action}
        onTap={() => chat.add({ type: 'LikeEvent', messageId: item.id })}
      >
        <img
          key={String(isLiked)}
          ref={isLiked ? pulse : undefined}
          src={picture(isLiked ? 'card_like_filled_icon' : 'card_like_icon')}
          alt=""
        />
      </SoundButton>
      <SoundButton
        label="Comment"
        className={styles.action}
        onTap={() => chat.add({ type: 'ReplyEvent', to: item })}
      >
        <img src={picture('card_comment_icon')} alt="" />
      </SoundButton>
      <span data-one-line>{likeText}</span>
    </div>
  );
}

/** Animates the heart only if it was just tapped, not when it scrolls into view. */
function pulse(heart: HTMLImageElement | null): void {
  if (!heart?.closest('button:focus') || prefersReducedMotion()) return;
  heart.animate([{ scale: 1 }, { scale: 1.3 }, { scale: 1 }], { duration: 200 });
}
