import type { CSSProperties } from 'react';
import type { EventRecord } from '../records/events/EventRecord';
import { mysteryBox } from '../ui/pictures/mysteryBox';
import { picture } from '../ui/pictures/picture';
import { TokenImage } from './EventImage';
import styles from './MilestoneBar.module.css';

interface MilestoneBarProps {
  readonly event: EventRecord;
  readonly tokens: number;
  /** Number of boxes opened earlier. They stay open even if skipping a level costs the token that had opened one. */
  readonly opened: number;
}

/** Most tokens that one level can earn. */
export const tokensPerLevel = 3;

/** Shows the tokens on their way to the mystery boxes. */
export function MilestoneBar({ event, tokens, opened }: MilestoneBarProps) {
  const { milestones, levelCount } = event.data;
  const maximum = tokensPerLevel * levelCount;
  const place = (count: number) => ({ '--place': Math.min(1, count / maximum) }) as CSSProperties;
  return (
    <div className={styles.road}>
      <div className={styles.bar}>
        <i style={place(tokens)} />
      </div>
      <div className={`${styles.stop} ${styles.tokens}`} style={place(0)}>
        <TokenImage name={event.assets.collectibleImg} alt="Tokens" />
        {tokens}/{maximum}
      </div>
      {milestones.map(({ tokens: needed }, at) => {
        const state = at < opened ? 'done' : tokens < needed ? 'ahead' : 'now';
        return (
          <div
            key={needed}
            className={styles.stop}
            style={place(needed)}
            data-state={state}
            data-box={at + 1}
          >
            {state !== 'done' && (
              <img className={styles.box} src={picture(mysteryBox(at + 1))} alt="Box at" />
            )}
            {state !== 'ahead' && <img className={styles.tick} src={picture('tick_icn')} alt="Reached" />}
            {needed}
          </div>
        );
      })}
    </div>
  );
}
