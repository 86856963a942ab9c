import { useEffect, useState } from 'react';
import { PlayerPhoto } from '../../../profile/PlayerPhoto';
import { delayed } from '../../../state/waits';
import { Entrance } from '../../../ui/motion/Entrance';
import { motions } from '../../../ui/motion/motions';
import { ellipsize } from '../../../ui/text';
import styles from './TurnAnnouncement.module.css';

interface TurnAnnouncementProps {
  /** If the canvas isn't in the middle when the turn begins, nothing is said, also not once it gets there. */
  readonly isCurrent: boolean;
  readonly artistId: string;
  readonly name: string;
  /** True if the player won the turn by a guess, false if the canvas was free. */
  readonly hasGuessed: boolean;
}

const maxNameLength = 20;
const lookingTime = 2500;

/** Says for a moment who draws on the canvas now. */
export function TurnAnnouncement({ isCurrent, artistId, name, hasGuessed }: TurnAnnouncementProps) {
  const [isOver, setOver] = useState(!isCurrent);
  useEffect(() => delayed(lookingTime, () => setOver(true)), []);
  if (isOver) return null;
  return (
    <span className={styles.paper}>
      <Entrance motion={motions.pop} delay={400}>
        <PlayerPhoto playerId={artistId} size={96} />
      </Entrance>
      <Entrance motion={motions.pop} delay={450}>
        <b>{ellipsize(name, maxNameLength)}</b>
        {hasGuessed ? ' guessed the drawing!' : ' picked the canvas to draw!'}
      </Entrance>
    </span>
  );
}
