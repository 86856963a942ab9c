import { type CSSProperties, type ReactNode, useEffect, useRef } from 'react';
import { AudioService } from '../../registry/contracts/AudioService';
import { service } from '../../registry/services';
import { delayed } from '../../state/waits';
import { DepthButton } from '../buttons/DepthButton';
import { SoundButton } from '../buttons/SoundButton';
import { DelayedRender } from '../motion/DelayedRender';
import { picture } from '../pictures/picture';
import { FlipCounter, type FlipCounterHandle } from './FlipCounter';
import styles from './MissedGuess.module.css';
import { ResultStage, StageFigure } from './ResultStage';
import type { TurnCardTexts } from './ResultTurnCard';

interface MissedGuessProps {
  /** Says what has happened. */
  readonly children: ReactNode;
  /** Left out when the player may still have to guess it. */
  readonly word?: string;
  /** Shows what is lost, e.g. a `LostStreak`. */
  readonly loss: ReactNode;
  /** Text and label of the Continue button. */
  readonly next: TurnCardTexts;
  readonly onContinue: () => unknown;
  /** Adds a "Skip to Home" button. */
  readonly onSkip?: () => unknown;
}

/** Milliseconds until the Continue button is rendered, long before its animation shows it. */
const wayOnBy = 200;

/** Delay and duration of an entrance, in milliseconds. */
const appears = (at: number, duration = 500) =>
  ({ animationDelay: `${at}ms`, animationDuration: `${duration}ms` }) as CSSProperties;

/** The result after a missed guess: the word, what is lost, and the Continue button. */
export function MissedGuess({ children, word, loss, next, onContinue, onSkip }: MissedGuessProps) {
  return (
    <ResultStage label="Missed guess">
      <DelayedRender by={50}>
        <div className={styles.lamp} />
        <img className={styles.leaves} src={picture('leaves')} alt="" />
        <StageFigure name="sad_pencil" />
      </DelayedRender>
      <div className={styles.column}>
        <img className={styles.uhhNo} style={appears(200)} src={picture('uhh-no')} alt="Uhh no!" />
        <div className={styles.said} style={appears(700)}>
          {children}
          {word && (
            <div>
              The word was <b>{word.toUpperCase()}</b>
            </div>
          )}
        </div>
        {loss}
        <div className={styles.wayOn}>
          <DelayedRender by={wayOnBy}>
            <p className={styles.next} style={appears(3000 - wayOnBy)}>
              {next.message}
            </p>
            <div className={styles.pop} style={appears(3000 - wayOnBy)}>
              <DepthButton label={next.label} onTap={onContinue} width={262} height={47} fontSize={22} />
            </div>
            <div className={styles.skip} style={appears(3500 - wayOnBy)}>
              {onSkip && <SoundButton onTap={onSkip}>Skip to Home</SoundButton>}
            </div>
          </DelayedRender>
        </div>
      </div>
    </ResultStage>
  );
}

interface LostStreakProps {
  readonly before: number;
  readonly after?: number;
  readonly label?: string;
}

/** Counts down from the old streak to the new one. */
export function LostStreak({ before, after = 0, label = 'Games' }: LostStreakProps) {
  const counter = useRef<FlipCounterHandle>(null);
  const change = useRef({ before, after });
  useEffect(() => {
    const audio = service(AudioService);
    const { before, after } = change.current;
    for (let tick = 0; tick < Math.min(3, before - after); tick++) {
      audio.playSoundAfter(1300 + 200 * tick, 'audio/give_up_counter.mp3');
    }
    audio.playSoundAfter(2000, 'audio/give_up.mp3');
    audio.playSoundAfter(3000, 'audio/ftue_bubble_pops.mp3');
    return delayed(2000, () => void counter.current?.countTo(after));
  }, []);
  return (
    <div
      className={styles.streak}
      style={{ ...appears(1200, 200), backgroundImage: `url("${picture('grey_page_bg')}")` }}
    >
      <DelayedRender by={100}>
        <div className={styles.pop} style={appears(1300, 200)}>
          <FlipCounter ref={counter} start={before} duration={500} className={styles.number} />
        </div>
      </DelayedRender>
      <DelayedRender by={150}>
        <span style={appears(1850, 400)}>{label}</span>
      </DelayedRender>
    </div>
  );
}
