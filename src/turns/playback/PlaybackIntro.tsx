import { useEffect, useRef } from 'react';
import { FinishedDrawing } from '../../drawing/FinishedDrawing';
import { PlayerPhoto } from '../../profile/PlayerPhoto';
import type { GameDrawing } from '../../records/DrawingData';
import { delayed } from '../../state/waits';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { StageRays } from '../../ui/celebration/ResultStage';
import { useCover } from '../../ui/overlays/useCover';
import { picture } from '../../ui/pictures/picture';
import { playSound } from '../../ui/playSound';
import { ellipsize } from '../../ui/text';
import { useElementSize } from '../../ui/useElementSize';
import styles from './PlaybackIntro.module.css';

interface PlaybackIntroProps {
  /** After `skipped` the result appears on top, so that the board of the unwatched playback never shows. */
  readonly choice: 'open' | 'watched' | 'skipped';
  readonly opponentId: string;
  readonly opponentName: string;
  readonly drawing: GameDrawing;
  readonly onWatch: () => void;
  readonly onSkip: () => void;
}

const maxNameLength = 20;

/** Milliseconds until the frame's entrance has ended. */
const soundAfter = 600;

/** Announces that the opponent took a guess, without telling the result, and offers to watch it. */
export function PlaybackIntro({
  choice,
  opponentId,
  opponentName,
  drawing,
  onWatch,
  onSkip,
}: PlaybackIntroProps) {
  const isOpen = choice === 'open';
  const frame = useRef<HTMLDivElement>(null);
  const size = useElementSize(frame);
  useEffect(
    () => (isOpen ? delayed(soundAfter, () => playSound('audio/celebration_text_pops.mp3')) : undefined),
    [isOpen],
  );
  return (
    <section ref={useCover(isOpen)} className={styles.page} inert={!isOpen} data-choice={choice}>
      <StageRays top="calc(64 * var(--hu))" />
      <div className={styles.confetti} style={{ backgroundImage: `url("${picture('confetti')}")` }} />
      <div className={styles.guesser}>
        <PlayerPhoto playerId={opponentId} size={72} />
        <img src={picture('party_popper')} alt="" />
      </div>
      <h1 className={styles.title}>{ellipsize(opponentName, maxNameLength)} took a guess at your drawing!</h1>
      <div className={styles.cinema}>
        <div className={styles.bulbs}>
          <img src={picture('films/cinema_frame_')} alt="" />
        </div>
        <div ref={frame} className={styles.picture}>
          {size && <FinishedDrawing drawing={drawing} width={size.width} />}
        </div>
      </div>
      <div className={styles.watch}>
        <DepthButton label="WATCH PLAYBACK" onTap={onWatch} width={250} height={47} fontSize={22} />
      </div>
      <SoundButton className={styles.skip} onTap={onSkip}>
        Skip Now
      </SoundButton>
      <img className={styles.pencilo} src={picture('pencilo_cinema')} alt="" />
    </section>
  );
}
