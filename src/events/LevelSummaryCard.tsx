import type { EventRecord } from '../records/events/EventRecord';
import { picture } from '../ui/pictures/picture';
import { pluralize } from '../ui/text';
import type { LevelResult } from './EventGuess';
import { TokenImage } from './EventImage';
import styles from './LevelSummaryCard.module.css';

interface LevelSummaryCardProps {
  readonly event: EventRecord;
  readonly result: LevelResult;
  /** Number of tokens that are already stamped on the card. */
  readonly landed: number;
}

const places = [1, 2, 3] as const;

export function LevelSummaryCard({ event, result, landed }: LevelSummaryCardProps) {
  return (
    <section className={styles.card}>
      <h2 style={{ backgroundImage: `url("${picture('guess_rush/level_ribbon')}")` }}>
        LEVEL {result.levelsCompleted}
      </h2>
      <div
        className={styles.tokens}
        role="img"
        aria-label={`${result.tokensEarned} ${pluralize('token', result.tokensEarned)}`}
      >
        {places.map((place) => (
          <div key={place}>
            <img src={picture(`guess_rush/empty_bg_${place}`)} alt="" />
            {place <= landed && <TokenImage name={event.assets.collectibleImg} className={styles.stamp} />}
          </div>
        ))}
      </div>
      <p>
        <img src={picture('guess_rush/guess_rush_timer')} alt="" />
        Time Taken: <b>{result.secondsTaken}sec</b>
      </p>
    </section>
  );
}
