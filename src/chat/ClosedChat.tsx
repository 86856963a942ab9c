import { picture } from '../ui/pictures/picture';
import styles from './ClosedChat.module.css';
import { LockedInputBar } from './InputBar';

interface ClosedChatProps {
  /** Why the player can't chat. */
  readonly reason: string;
  readonly onTap?: () => void;
}

/** Replaces a chat that isn't available or that the player has muted. */
export function ClosedChat({ reason, onTap }: ClosedChatProps) {
  const notice = (
    <>
      <i style={{ maskImage: `url("${picture('icons/chat_off')}")` }} />
      <span>
        {/* Browsers balance the lines of an element only up to its first line break. */}
        {reason.split('\n').map((sentence) => (
          <span key={sentence}>{sentence}</span>
        ))}
      </span>
    </>
  );
  return (
    <>
      <div className={styles.place}>
        <img className={styles.pencilo} src={picture('pencilo_waits')} alt="" />
        {onTap ? (
          <button type="button" className={styles.notice} onClick={onTap}>
            {notice}
          </button>
        ) : (
          <p className={styles.notice}>{notice}</p>
        )}
      </div>
      <LockedInputBar />
    </>
  );
}
