import type { ReactNode } from 'react';
import { smallPicture } from '../../ui/pictures/picture';
import styles from './list.module.css';

/** A line with the group's streak and further details. */
export function GroupFacts({ streak, children }: { streak: number; children?: ReactNode }) {
  return (
    <span className={styles.meta}>
      <img src={smallPicture('groups/streak_icn')} alt="Streak" />
      {streak}
      {children !== undefined && (
        <>
          <i />
          {children}
        </>
      )}
    </span>
  );
}
