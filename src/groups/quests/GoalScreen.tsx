import type { ReactNode } from 'react';
import { HeaderBackButton } from '../../ui/buttons/HeaderBackButton';
import { type PictureName, picture } from '../../ui/pictures/picture';
import styles from './GoalScreen.module.css';

interface GoalScreenProps {
  readonly ground: PictureName;
  readonly title: PictureName;
  readonly name: string;
  /** Shown on the stage, behind header and panel. */
  readonly stage: ReactNode;
  /** The panel's distance from the top, in design pixels. */
  readonly top: number;
  readonly children: ReactNode;
}

/** Layout of the pages for quest and race: the goal on a stage, and the ranking below. */
export const GoalScreen = ({ ground, title, name, stage, top, children }: GoalScreenProps) => (
  <div className={styles.page} style={{ backgroundImage: `url("${picture('light_page_bg')}")` }}>
    <div className={styles.stage}>
      <img className={styles.ground} src={picture(ground)} alt="" />
      {stage}
    </div>
    <header className={styles.header}>
      <HeaderBackButton className={styles.back} />
      <h1>
        <img src={picture(title)} alt={name} />
      </h1>
    </header>
    <div className={styles.panel} style={{ paddingTop: `calc(${top} * var(--u))` }}>
      {children}
    </div>
  </div>
);
