import { useEffect } from 'react';
import { extraTime } from '../data/events/eventRules';
import type { EventEntry } from '../records/events/EventRecord';
import { DepthButton } from '../ui/buttons/DepthButton';
import { SoundButton } from '../ui/buttons/SoundButton';
import { ResultStage, StageRays } from '../ui/celebration/ResultStage';
import { HeaderCoinBalance } from '../ui/coins/HeaderCoinBalance';
import { FadeInOnShow } from '../ui/motion/FadeInOnShow';
import { PopIn } from '../ui/motion/PopIn';
import { picture } from '../ui/pictures/picture';
import { playSound } from '../ui/playSound';
import { TokenImage } from './EventImage';
import styles from './TimeUpPanel.module.css';

interface TimeUpPanelProps {
  readonly entry: EventEntry;
  readonly onExtraTime: () => void;
  /** Undefined if the player has no token to pay with, and in the last level. */
  readonly onSkip?: () => void;
  readonly onLeave: () => void;
}

const popTime = 500;
const offerAt = 2000;

/** Offers extra time, the next level or the way home when a level's time is up. */
export function TimeUpPanel({ entry, onExtraTime, onSkip, onLeave }: TimeUpPanelProps) {
  const { event, progress } = entry;
  const token = <TokenImage name={event.assets.collectibleImg} />;
  useEffect(() => playSound('audio/give_up.mp3'), []);
  return (
    <ResultStage label="Time's up" className={styles.panel}>
      <StageRays top="calc(-40 * var(--u))" isCold />
      <FadeInOnShow className={styles.top} duration={600} delay={3000}>
        <div className={styles.tokens}>
          {token}
          {progress.token}
        </div>
        <HeaderCoinBalance />
      </FadeInOnShow>
      <PopIn className={styles.caption} delay={300}>
        <img src={picture('guess_rush/timesup_img')} alt="Time's up!" />
        <p>You didn't guess the drawing</p>
      </PopIn>
      <PopIn
        className={styles.offer}
        duration={popTime}
        delay={offerAt}
        onStart={() => playSound('audio/drawing_screen_pops.mp3')}
      >
        <div className={styles.timer}>
          <img src={picture('guess_rush/guess_rush_timer')} alt="" />
          <span style={{ backgroundImage: `url("${picture('guess_rush/timer_info_lbl')}")` }}>00:00</span>
          <b>
            +<br />
            {extraTime.seconds}s
          </b>
        </div>
        <DepthButton label="CONTINUE" width={233} height={46} fontSize={20} onTap={onExtraTime}>
          <span className={styles.price}>
            {extraTime.price}
            <img src={picture('coin_icn')} alt="coins" />
          </span>
        </DepthButton>
      </PopIn>
      <PopIn className={styles.skipRoom} duration={popTime} delay={offerAt + 500}>
        {onSkip && (
          <SoundButton className={styles.skip} label="Skip level, spend 1 token" onTap={onSkip}>
            <span className={styles.cost}>
              {token}
              <b>-1</b>
            </span>
            <span className={styles.words}>
              SKIP LEVEL
              <small>Spend 1 Token</small>
            </span>
            <img className={styles.arrow} src={picture('back_button')} alt="" />
          </SoundButton>
        )}
      </PopIn>
      <PopIn duration={200} delay={offerAt + 1000}>
        <SoundButton className={styles.leave} onTap={onLeave}>
          Exit Event
        </SoundButton>
      </PopIn>
    </ResultStage>
  );
}
