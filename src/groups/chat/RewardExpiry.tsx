import { nowMillis } from '../../backend/clock';
import type { GroupChatMessageOf } from '../../records/groups/GroupChatMessage';
import { day } from '../../state/durations';
import { picture } from '../../ui/pictures/picture';
import { formatDurationShort } from '../../ui/text';
import styles from './groupNews.module.css';

const collectTime = 2 * day;

/** Shows how long the reward of a quest can still be collected. Hidden after that. */
export function RewardExpiry({ message }: { readonly message: GroupChatMessageOf<'questCompleted'> }) {
  const end = message.expireAt?.toMillis() ?? message.time.toMillis() + collectTime;
  const left = end - nowMillis();
  if (left <= 0) return null;
  return (
    <span className={styles.expiry}>
      <img src={picture('icons/clock')} alt="" />
      Expires in {formatDurationShort(left)}
    </span>
  );
}
