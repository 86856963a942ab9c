import { useEffect } from 'react';
import { SoundButton } from '../ui/buttons/SoundButton';
import { picture, preloadInTurn } from '../ui/pictures/picture';
import { type Reaction, reactionPicture, reactionPictures, reactions } from '../ui/pictures/reactionPicture';
import styles from './ReactionBar.module.css';

interface ReactionBarProps {
  readonly isOpen: boolean;
  readonly onOpen: (isOpen: boolean) => void;
  readonly onReact: (reaction: Reaction) => void;
}

/** A button that unfolds into the reactions to choose from. A tap beside them closes it. */
export function ReactionBar({ isOpen, onOpen, onReact }: ReactionBarProps) {
  useEffect(() => void preloadInTurn(reactionPictures), []);
  if (!isOpen) {
    return (
      <SoundButton label="React to the drawing" className={styles.pill} onTap={() => onOpen(true)}>
        <img src={picture('reactions/heart_eyes')} alt="" />
        <img src={picture('reactions/kissing')} alt="" />
        <img src={picture('reactions/partying')} alt="" />
        <img className={styles.plus} src={picture('groups/invite_plus_icn')} alt="" />
      </SoundButton>
    );
  }
  return (
    <>
      <button
        type="button"
        className={styles.beside}
        aria-label="Close the reactions"
        onClick={() => onOpen(false)}
      />
      <div className={`${styles.pill} ${styles.open}`}>
        {reactions.map((reaction) => (
          <SoundButton key={reaction} label={reaction} onTap={() => onReact(reaction)}>
            <img src={reactionPicture(reaction)} alt="" />
          </SoundButton>
        ))}
      </div>
    </>
  );
}
