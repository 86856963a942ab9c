import { FinishedDrawing } from '../../drawing/FinishedDrawing';
import type { GameDrawing } from '../../records/DrawingData';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { useCover } from '../../ui/overlays/useCover';
import { ellipsize } from '../../ui/text';
import { scaleToScreen } from '../../ui/units';
import styles from './PlaybackIntro.module.css';

interface PlaybackIntroProps {
  /** After `skipped` the result comes up over it: the unplayed board never shows. */
  readonly choice: 'open' | 'watched' | 'skipped';
  readonly opponentName: string;
  readonly drawing: GameDrawing;
  readonly onWatch: () => void;
  readonly onSkip: () => void;
}

const longestName = 20;

/** The news that the drawing was guessed, before anybody knows how. */
export function PlaybackIntro({ choice, opponentName, drawing, onWatch, onSkip }: PlaybackIntroProps) {
  return (
    <section
      ref={useCover(choice === 'open')}
      className={styles.page}
      inert={choice !== 'open'}
      data-choice={choice}
    >
      <h1 className={styles.title}>{ellipsize(opponentName, longestName)} guessed your drawing!</h1>
      <div className={styles.picture}>
        <FinishedDrawing drawing={drawing} width={scaleToScreen(300)} />
      </div>
      <DepthButton label="WATCH PLAYBACK" onTap={onWatch} width={250} height={47} fontSize={22} />
      <SoundButton className={styles.skip} onTap={onSkip}>
        Skip Now
      </SoundButton>
    </section>
  );
}
