import { type RefObject, useEffect, useRef } from 'react';
import { map } from 'rxjs';
import { scoreLevelTokens } from '../data/events/eventRules';
import { twoDigits } from '../state/calendar';
import { useStream } from '../state/useBloc';
import { HeaderBackButton } from '../ui/buttons/HeaderBackButton';
import { motions } from '../ui/motion/motions';
import { play } from '../ui/motion/play';
import { playSound } from '../ui/playSound';
import { pluralize } from '../ui/text';
import type { EventGuess } from './EventGuess';
import { TokenImage } from './EventImage';
import styles from './EventPageHeader.module.css';
import { leaveEvent } from './eventNavigation';

interface GuessProps {
  readonly guess: EventGuess;
}

interface CountdownProps extends GuessProps {
  readonly countdown: RefObject<HTMLElement | null>;
}

/** Each of the last seconds is heard. */
export const lastSeconds = 10;

/** Shows the tokens that a guess would earn now, and the time left. */
export function EventPageHeader({ guess, countdown }: CountdownProps) {
  const { event, progress } = guess.entry;
  return (
    <header className={styles.header}>
      <HeaderBackButton onTap={leaveEvent} />
      <TokenTierCounter guess={guess} />
      <div className={styles.level}>
        {progress.level + 1}/{event.data.levelCount}
        <EventCountdownText guess={guess} countdown={countdown} />
      </div>
    </header>
  );
}

function useSeconds({ timer }: EventGuess): number {
  const seconds = useRef(timer.values.pipe(map((value) => value.seconds)));
  return useStream(seconds.current, timer.seconds);
}

/** Shows the possible numbers of tokens, and highlights the one that a guess would earn now. */
function TokenTierCounter({ guess }: GuessProps) {
  const seconds = useSeconds(guess);
  const { marks } = guess;
  const tier = scoreLevelTokens(marks, seconds);
  const lit = useRef<HTMLSpanElement>(null);
  const heard = useRef(tier);
  useEffect(() => {
    // The number of tokens only rises when the player buys extra time.
    if (tier < heard.current) playSound('audio/state_switch.mp3');
    heard.current = tier;
    void play(lit.current, motions.pulse);
  }, [tier]);
  return (
    <div
      className={styles.tiers}
      role="img"
      aria-label={`${tier} ${pluralize('token', tier)} for a guess now`}
    >
      {[...marks.keys(), marks.length].reverse().map((count) => (
        <span
          key={count}
          ref={count === tier ? lit : undefined}
          data-tier={count === tier ? 'now' : count > tier ? 'lost' : 'later'}
          data-last={(count === 0 && seconds <= lastSeconds) || undefined}
        >
          {count}
          <TokenImage name={guess.entry.event.assets.collectibleImg} />
        </span>
      ))}
    </div>
  );
}

function EventCountdownText({ guess, countdown }: CountdownProps) {
  const seconds = useSeconds(guess);
  const isLast = seconds <= lastSeconds;
  useEffect(() => {
    if (!isLast || seconds === 0 || !guess.timer.values.value.isRunning) return;
    playSound('audio/random_match.mp3', -1);
    void play(countdown, motions.pulse);
  }, [isLast, seconds, guess, countdown]);
  return (
    <small ref={countdown} className={isLast ? styles.last : ''} role="timer">
      {[Math.floor(seconds / 60), seconds % 60].map(twoDigits).join(':')}
    </small>
  );
}
