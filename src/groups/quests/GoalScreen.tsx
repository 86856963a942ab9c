import type { ReactNode } from 'react';
import { HeaderBackButton } from '../../ui/buttons/HeaderBackButton';
import { type PictureName, picture } from '../../ui/pictures/picture';
import styles from './GoalScreen.module.css';

interface GoalScreenProps {
  readonly ground: PictureName;
  readonly title: PictureName;
  readonly name: string;
  /** On the stage, behind header and panel. */
  readonly stage: ReactNode;
  /** Where the panel begins, in design pixels from the top. */
  readonly top: number;
  readonly children: ReactNode;
}

/** A stage with the group's goal on it, and below it who has done how much. */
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
