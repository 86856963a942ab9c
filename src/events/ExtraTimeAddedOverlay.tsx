import { type RefObject, useRef } from 'react';
import { extraTime } from '../data/events/eventRules';
import { ResultStage } from '../ui/celebration/ResultStage';
import { motions } from '../ui/motion/motions';
import { offsetBetween } from '../ui/motion/offsetBetween';
import { useChoreography } from '../ui/motion/useChoreography';
import { picture } from '../ui/pictures/picture';
import styles from './ExtraTimeAddedOverlay.module.css';

interface ExtraTimeAddedOverlayProps {
  readonly countdown: RefObject<HTMLElement | null>;
}

/** Animates the bought time, which flies into the countdown. */
export function ExtraTimeAddedOverlay({ countdown }: ExtraTimeAddedOverlayProps) {
  const timer = useRef<HTMLImageElement>(null);
  useChoreography(async (scene) => {
    await scene.wait(800);
    const { x, y } = offsetBetween(countdown.current, timer.current) ?? { x: 0, y: 0 };
    await scene.play(timer, {
      frames: [
        { translate: '0 0', scale: '1' },
        { translate: `${x}px ${y}px`, scale: '0.3' },
      ],
      duration: 400,
      easing: 'ease-in',
    });
    scene.sound('audio/in_game_notification.mp3');
    await scene.play(timer, motions.fadeOut, { duration: 100 });
  });
  return (
    <ResultStage label="Extra time" className={styles.panel}>
      <img ref={timer} src={picture('guess_rush/guess_rush_timer')} alt="" />
      <p>{extraTime.seconds}s added!</p>
    </ResultStage>
  );
}
