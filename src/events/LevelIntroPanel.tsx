import { type EventEntry, isRiddle } from '../records/events/EventRecord';
import { ResultStage, StageRays } from '../ui/celebration/ResultStage';
import { PopIn } from '../ui/motion/PopIn';
import { picture } from '../ui/pictures/picture';
import { playSound } from '../ui/playSound';
import { EventTitle, TokenImage } from './EventImage';
import styles from './LevelIntroPanel.module.css';

/** Names the event and the level, before the first level of a visit. */
export function LevelIntroPanel({ entry: { event, progress } }: { readonly entry: EventEntry }) {
  const token = <TokenImage name={event.assets.collectibleImg} />;
  return (
    <ResultStage label="Get ready" className={styles.panel}>
      <StageRays />
      <PopIn className={styles.card} delay={300} onStart={() => playSound('audio/ftue_bubble_pops.mp3')}>
        <EventTitle name={event.assets.titleImg} alt={event.title} className={styles.title} />
        <div className={styles.scene}>
          {token}
          <img src={picture('guess_rush/guess_rush_timer')} alt="" />
          {token}
        </div>
        <div className={styles.label} data-riddle={isRiddle(event) || undefined}>
          <i style={{ maskImage: `url("${picture('guess_rush/level_info_bg')}")` }} />
          LEVEL{' '}
          <b>
            {progress.level + 1}/{event.data.levelCount}
          </b>
        </div>
      </PopIn>
    </ResultStage>
  );
}
