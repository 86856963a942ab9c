import type { AnyMessage } from '../registry/contracts/Conversation';
import { isReaction, reactionPicture } from '../ui/pictures/reactionPicture';
import styles from './Reactions.module.css';

/** As many as fit under a bubble. A number shows how many more there are. */
const maxShown = 5;

/** The reactions at the lower edge of a message. */
export function Reactions({ reactions = {} }: Pick<AnyMessage, 'reactions'>) {
  const given = Object.values(reactions).filter(isReaction);
  if (given.length === 0) return null;
  const shown = given.length > maxShown ? [...new Set(given)] : given;
  return (
    <span className={styles.reactions} role="img" aria-label={`Reactions: ${given.join(' ')}`}>
      {shown.map((reaction, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: several players may give the same
        <img key={index} src={reactionPicture(reaction)} alt="" />
      ))}
      {given.length > maxShown && given.length}
    </span>
  );
}
