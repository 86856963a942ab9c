import { FitText } from '../ui/frame/FitText';
import { picture } from '../ui/pictures/picture';
import styles from './avatar.module.css';
import { sideStyle } from './PlaceholderAvatar';
import { PlayerPhoto, type PlayerPhotoProps } from './PlayerPhoto';

/** A player's picture with the level in its corner. */
export function LevelBadge({ level, ...photo }: PlayerPhotoProps & { level: number }) {
  return (
    <span className={styles.avatar} style={sideStyle(photo.size)}>
      <PlayerPhoto {...photo} />
      <span className={styles.corner}>
        <LevelCircle level={level} />
      </span>
    </span>
  );
}

function LevelCircle({ level }: { level: number }) {
  return (
    <span className={styles.level} style={{ backgroundImage: `url("${picture('profile_level_circle')}")` }}>
      <FitText>
        LEVEL<b>{level}</b>
      </FitText>
    </span>
  );
}
