import { useRef } from 'react';
import { extraTime } from '../data/events/eventRules';
import { ResultStage } from '../ui/celebration/ResultStage';
import { useChoreography } from '../ui/motion/useChoreography';
import { picture } from '../ui/pictures/picture';
import styles from './ExtraTimeAddedOverlay.module.css';

/** Animates the bought time, which flies to the countdown above. */
export function ExtraTimeAddedOverlay() {
  const timer = useRef<HTMLImageElement>(null);
  useChoreography(async (scene) => {
    await scene.wait(800);
    await scene.play(timer, {
      frames: [
        { translate: '0 0', scale: '1', opacity: 1 },
        { translate: 'calc(170 * var(--wu)) calc(-390 * var(--hu))', scale: '0.4', opacity: 1 },
      ],
      duration: 400,
      easing: 'ease-in',
    });
    scene.sound('audio/in_game_notification.mp3');
  });
  return (
    <ResultStage label="Extra time" className={styles.panel}>
      <img ref={timer} src={picture('guess_rush/guess_rush_timer')} alt="" />
      <p>{extraTime.seconds}s added!</p>
    </ResultStage>
  );
}
