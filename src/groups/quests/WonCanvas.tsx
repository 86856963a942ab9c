import { useRef } from 'react';
import { StageRays } from '../../ui/celebration/ResultStage';
import type { Motion } from '../../ui/motion/motions';
import { Reveal, type RevealHandle } from '../../ui/motion/Reveal';
import { useChoreography } from '../../ui/motion/useChoreography';
import { picture } from '../../ui/pictures/picture';
import { StarBurst, type StarBurstHandle } from './StarBurst';
import styles from './WonCanvas.module.css';

interface WonCanvasProps {
  readonly count: number;
  /** Number of drawings that each canvas holds. */
  readonly drawings: number;
  readonly onEnd: () => void;
}

const swing: Motion = {
  frames: [
    { rotate: '45deg', scale: '0.3', opacity: 0 },
    { rotate: '0deg', scale: '1', opacity: 1 },
  ],
  duration: 300,
  easing: 'ease-out',
};
const spread: Motion = {
  frames: [
    { scale: '0.3', opacity: 0 },
    { opacity: 1, offset: 0.3 },
    { scale: '1.3', opacity: 0 },
  ],
  duration: 1200,
  easing: 'ease-out',
};

/** Announces the canvases that the group has won by a quest. */
export function WonCanvas({ count, drawings, onEnd }: WonCanvasProps) {
  const text = useRef<RevealHandle>(null);
  const name = useRef<RevealHandle>(null);
  const canvas = useRef<HTMLDivElement>(null);
  const stars = useRef<StarBurstHandle>(null);
  const rings = useRef<(HTMLElement | null)[]>([]);
  useChoreography(async (scene) => {
    await scene.step(text.current?.show());
    scene.sound('audio/canvas_earn.mp3');
    void scene.stagger(rings.current, 250, (ring) => scene.play(ring, spread));
    void stars.current?.play(scene);
    await scene.play(canvas, swing);
    await scene.wait(400);
    await scene.step(name.current?.show());
    await scene.wait(1600);
    onEnd();
  });
  return (
    <>
      <StageRays />
      <Reveal ref={text} className={styles.text}>
        Your Group won {count > 1 ? `${count} new canvases` : 'a new canvas'}!
      </Reveal>
      {[0, 1].map((ring) => (
        <i
          key={ring}
          ref={(element) => {
            rings.current[ring] = element;
          }}
          className={styles.ring}
        />
      ))}
      <div className={styles.stars}>
        <StarBurst ref={stars} duration={800} />
      </div>
      <div ref={canvas} className={styles.canvas}>
        <img src={picture('groups/canvas_img_anim')} alt="" />
        <b>{drawings}</b>
        <small>DRAWINGS</small>
      </div>
      <Reveal ref={name} className={styles.name}>
        New {count > 1 ? 'Canvases' : 'Canvas'}
      </Reveal>
    </>
  );
}
