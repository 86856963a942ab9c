import type { ReactNode } from 'react';
import { picture } from '../../ui/pictures/picture';
import styles from './list.module.css';

/** The flame with a streak, and whatever else there is to say in a line. */
export function GroupFacts({ streak, children }: { streak: number; children?: ReactNode }) {
  return (
    <span className={styles.meta}>
      <img src={picture('groups/streak_icn')} alt="Streak" />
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
