import { useRef } from 'react';
import { createPortal } from 'react-dom';
import type { Quest } from '../../records/groups/Quest';
import { type Motion, motions } from '../../ui/motion/motions';
import { offsetBetween } from '../../ui/motion/offsetBetween';
import { Reveal, type RevealHandle } from '../../ui/motion/Reveal';
import { useChoreography } from '../../ui/motion/useChoreography';
import { boxOf } from '../../ui/pictures/mysteryBox';
import { picture } from '../../ui/pictures/picture';
import styles from './NextQuestNotice.module.css';
import { StarBurst, type StarBurstHandle } from './StarBurst';

interface NextQuestNoticeProps {
  readonly next: Quest;
  /** The element with the goals. Everything else gets dark. */
  readonly goals: Element;
  /** Called when the box reaches its tile. */
  readonly onArrive: () => void;
  readonly onEnd: () => void;
}

const spring: Motion = {
  frames: [
    { scale: '0', rotate: '58deg', opacity: 0 },
    { scale: '1', rotate: '0deg', opacity: 1 },
  ],
  duration: 300,
};

/** Announces the next quest: its box appears and flies into its tile. Doesn't block taps. */
export function NextQuestNotice({ next, goals, onArrive, onEnd }: NextQuestNoticeProps) {
  const veil = useRef<HTMLDivElement>(null);
  const box = useRef<HTMLDivElement>(null);
  const light = useRef<HTMLDivElement>(null);
  const text = useRef<RevealHandle>(null);
  const stars = useRef<StarBurstHandle>(null);

  useChoreography(async (scene) => {
    await scene.play(veil, { ...motions.fade, duration: 600 });
    scene.sound('audio/reward_opt.mp3');
    void scene.wait(500).then(() => stars.current?.play(scene));
    await scene.play(box, spring);
    void scene.play(light, motions.fade);
    await scene.wait(200);
    await scene.step(text.current?.show());
    await scene.wait(1650);
    void text.current?.hide();
    void scene.play(light, motions.fadeOut, { duration: 200 });
    await scene.wait(200);
    const { x, y } = offsetBetween(goals.querySelector('[data-coach="quest"] img'), box.current) ?? {
      x: 0,
      y: 0,
    };
    scene.sound('audio/drawing_screen_pops.mp3');
    onArrive();
    await scene.play(box, {
      frames: [
        { translate: '0 0', scale: '1', opacity: 1 },
        { translate: `${x}px ${y}px`, scale: '0.36', opacity: 0.1 },
      ],
      duration: 500,
      easing: 'ease-in',
    });
    await scene.play(veil, motions.fadeOut, { duration: 500 });
    onEnd();
  });

  return createPortal(
    <div ref={veil} className={styles.veil} role="status">
      <div ref={light} className={styles.light} />
      <div className={styles.middle}>
        <StarBurst ref={stars} duration={500} />
        <div ref={box} className={styles.box}>
          <img src={picture(boxOf(next.questTier))} alt="" />
        </div>
      </div>
      <Reveal ref={text} className={styles.text}>
        New quest is ready!
      </Reveal>
    </div>,
    goals.parentElement ?? goals,
  );
}
