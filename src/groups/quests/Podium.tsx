import type { CSSProperties } from 'react';
import type { RankedPlayer } from '../../data/groups/goalRules';
import { PlayerPhoto } from '../../profile/PlayerPhoto';
import { Entrance } from '../../ui/motion/Entrance';
import { motions } from '../../ui/motion/motions';
import { type PictureName, picture } from '../../ui/pictures/picture';
import styles from './Podium.module.css';

/** From left to right, in design pixels. The highest one appears last. */
const stands = [
  { rank: 3, name: '3rd', trophy: 'bronze', width: 120, height: 122, face: 44, delay: 0, duration: 200 },
  { rank: 1, name: '1st', trophy: 'gold', width: 150, height: 182, face: 62, delay: 350, duration: 300 },
  { rank: 2, name: '2nd', trophy: 'silver', width: 120, height: 147, face: 48, delay: 175, duration: 250 },
] as const;

interface PodiumProps {
  readonly ranking: readonly RankedPlayer[];
  /** Shows the podium without its entrance animation. */
  readonly isStill: boolean;
}

export const Podium = ({ ranking, isStill }: PodiumProps) => (
  <div className={styles.podium}>
    {stands.map(({ rank, name, trophy, width, height, face, delay, duration }) => {
      const leaders = ranking.filter((player) => player.rank === rank && player.points > 0).slice(0, 2);
      const stand = (
        <>
          <img className={styles.base} src={picture(`groups/leaderboard_${name}_base`)} alt="" />
          <img
            className={styles.trophy}
            src={picture(`groups/trophy_${trophy}` satisfies PictureName)}
            alt=""
          />
          <img className={styles.ribbon} src={picture(`groups/leaderboard_${name}_ribbon`)} alt={name} />
          <span className={styles.faces}>
            {leaders.map(({ playerId }) => (
              <PlayerPhoto key={playerId} playerId={playerId} size={leaders.length > 1 ? face * 0.8 : face} />
            ))}
          </span>
        </>
      );
      const size = { '--width': width, '--height': height } as CSSProperties;
      return isStill ? (
        <div key={rank} className={styles.stand} style={size}>
          {stand}
        </div>
      ) : (
        <Entrance
          key={rank}
          motion={motions.slideUp}
          delay={delay}
          duration={duration}
          className={styles.stand}
          style={size}
        >
          {stand}
        </Entrance>
      );
    })}
  </div>
);
