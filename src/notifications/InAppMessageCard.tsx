import { type PointerEvent, useEffect, useRef } from 'react';
import { GroupAvatar } from '../profile/GroupAvatar';
import { PlayerPhoto } from '../profile/PlayerPhoto';
import { DepthButton } from '../ui/buttons/DepthButton';
import { LongText } from '../ui/frame/LongText';
import { WhiteOutlinedImage } from '../ui/frame/WhiteOutlinedImage';
import { picture } from '../ui/pictures/picture';
import { ellipsize } from '../ui/text';
import type { Banner } from './bannerKinds';
import styles from './InAppMessageCard.module.css';
import { skipCovered } from './skipCovered';

interface InAppMessageCardProps {
  readonly banner: Banner;
  readonly onAction: () => void;
  readonly onDismiss: () => void;
}

/** Just enough for "You’ve been outmatched!". */
const maxTitleLength = 22;
/** Distance in design pixels from which a touch counts as a swipe. */
const minSwipe = 8;
const closeDelay = 5000;

/** The card of every banner. Swiped up it closes at once, pulled down after a moment. */
export function InAppMessageCard({ banner, onAction, onDismiss }: InAppMessageCardProps) {
  const { avatar, subjectId, title, body, button, trailing, cornerIcon } = banner;
  const start = useRef<number | undefined>(undefined);
  const leaving = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);
  useEffect(() => () => clearTimeout(leaving.current), []);
  const card = useRef<HTMLDivElement>(null);
  useEffect(() => skipCovered(card.current!), []);

  const onRelease = ({ clientY, currentTarget }: PointerEvent<HTMLElement>) => {
    const way = clientY - (start.current ?? clientY);
    start.current = undefined;
    currentTarget.style.translate = '';
    if (way < -minSwipe) onDismiss();
    else if (way > minSwipe) leaving.current ??= setTimeout(onDismiss, closeDelay);
  };
  return (
    <div className={styles.place}>
      <div
        ref={card}
        className={styles.card}
        role="status"
        data-banner
        onPointerDown={({ clientY }) => {
          start.current = clientY;
        }}
        onPointerMove={({ clientY, currentTarget }) => {
          if (start.current === undefined) return;
          currentTarget.style.translate = `0 ${Math.min(clientY - start.current, minSwipe)}px`;
        }}
        onPointerUp={onRelease}
        onPointerLeave={onRelease}
        onPointerCancel={onRelease}
      >
        <span className={styles.avatar}>
          {avatar === 'group' ? (
            <GroupAvatar groupId={subjectId} size={50} />
          ) : (
            <PlayerPhoto playerId={subjectId} size={50} />
          )}
          {cornerIcon && (
            <span className={styles.corner}>
              <WhiteOutlinedImage src={picture(cornerIcon)} alt="" width={22} height={22} />
            </span>
          )}
        </span>
        <div className={styles.text}>
          <b>
            <LongText>{ellipsize(title, maxTitleLength)}</LongText>
          </b>
          <span>{body}</span>
        </div>
        {trailing ??
          (button && <DepthButton label={button} width={74} height={32} fontSize={16} onTap={onAction} />)}
      </div>
    </div>
  );
}
