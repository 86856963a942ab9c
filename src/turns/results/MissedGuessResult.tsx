import { type CSSProperties, useEffect, useRef } from 'react';
import type { GameModel } from '../../data/games/GameModel';
import { AudioService } from '../../registry/contracts/AudioService';
import { service } from '../../registry/services';
import { goHome, HomeTab } from '../../services/games/gameNavigation';
import { useBloc } from '../../state/useBloc';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { FlipCounter, type FlipCounterHandle } from '../../ui/celebration/FlipCounter';
import { Later } from '../../ui/motion/Later';
import { picture } from '../../ui/pictures/picture';
import { ellipsize } from '../../ui/text';
import styles from './MissedGuessResult.module.css';
import { missedResultTurnStatus } from './turnStatus';

interface MissedGuessResultProps {
  readonly game: GameModel;
  /** The artist sees it after the playback. */
  readonly isArtist?: boolean;
  readonly word: string;
  readonly lostStreak: number;
  readonly onContinue: () => unknown;
}

/** The way on is there long before it shows. */
const wayOnBy = 200;

/** When each thing appears, in milliseconds. */
const appears = (at: number, duration = 500) =>
  ({ animationDelay: `${at}ms`, animationDuration: `${duration}ms` }) as CSSProperties;

/** The quiet sister of the celebration: the word, the streak that is gone, and the way on. */
export function MissedGuessResult({
  game,
  isArtist = false,
  word,
  lostStreak,
  onContinue,
}: MissedGuessResultProps) {
  useBloc(game);
  const status = missedResultTurnStatus(game);
  return (
    <section className={styles.page} aria-label="Missed guess">
      <Later by={50}>
        <div className={styles.lamp} />
        <img className={styles.leaves} src={picture('leaves')} alt="" />
        <img className={styles.pity} src={picture('sad_pencil')} alt="" />
      </Later>
      <div className={styles.column}>
        <img className={styles.uhhNo} style={appears(200)} src={picture('uhh-no')} alt="Uhh no!" />
        <div className={styles.said} style={appears(700)}>
          {isArtist
            ? `${ellipsize(game.opponentName, 20)} could not guess your drawing`
            : "You couldn't guess the drawing correctly!"}
          <div>
            The word was <b>{word.toUpperCase()}</b>
          </div>
        </div>
        <StreakCountdown count={lostStreak} />
        <div className={styles.wayOn}>
          <Later by={wayOnBy}>
            <p className={styles.next} style={appears(3000 - wayOnBy)}>
              {status.message}
            </p>
            <div className={styles.pop} style={appears(3000 - wayOnBy)}>
              <DepthButton label={status.label} onTap={onContinue} width={262} height={47} fontSize={22} />
            </div>
            <div className={styles.skip} style={appears(3500 - wayOnBy)}>
              {status.drawsNext && (
                <SoundButton onTap={() => goHome(HomeTab.games, true)}>Skip to Home</SoundButton>
              )}
            </div>
          </Later>
        </div>
      </div>
    </section>
  );
}

function StreakCountdown({ count }: { readonly count: number }) {
  const counter = useRef<FlipCounterHandle>(null);
  const lost = useRef(count);
  useEffect(() => {
    const audio = service(AudioService);
    for (let tick = 0; tick < Math.min(3, lost.current); tick++) {
      audio.playSoundAfter(1300 + 200 * tick, 'audio/give_up_counter.mp3');
    }
    audio.playSoundAfter(2000, 'audio/give_up.mp3');
    audio.playSoundAfter(3000, 'audio/ftue_bubble_pops.mp3');
    const timer = setTimeout(() => void counter.current?.countTo(0), 2000);
    return () => clearTimeout(timer);
  }, []);
  return (
    <div
      className={styles.streak}
      style={{ ...appears(1200, 200), backgroundImage: `url("${picture('grey_page_bg')}")` }}
    >
      <Later by={100}>
        <div className={styles.pop} style={appears(1300, 200)}>
          <FlipCounter ref={counter} start={count} duration={500} className={styles.number} />
        </div>
      </Later>
      <Later by={150}>
        <span style={appears(1850, 400)}>Games</span>
      </Later>
    </div>
  );
}
