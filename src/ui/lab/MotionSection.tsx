import { useEffect, useRef, useState } from 'react';
import { DepthButton } from '../buttons/DepthButton';
import { SoundButton } from '../buttons/SoundButton';
import { CenteredRow } from '../frame/CenteredRow';
import { AnimatedNumber } from '../motion/AnimatedNumber';
import { Choreography } from '../motion/Choreography';
import { startConfetti } from '../motion/confetti';
import { flyIn } from '../motion/flyIn';
import { motions } from '../motion/motions';
import { play } from '../motion/play';
import { Reveal, type RevealHandle } from '../motion/Reveal';
import { SlideSwap } from '../motion/SlideSwap';
import { picture } from '../pictures/picture';
import { playSound } from '../playSound';
import styles from './KitLab.module.css';

/** A small scene with all the parts of a celebration. */
export function MotionSection() {
  const title = useRef<RevealHandle>(null);
  const stars = useRef<(RevealHandle | null)[]>([]);
  const from = useRef<HTMLImageElement>(null);
  const counter = useRef<HTMLDivElement>(null);
  const [coins, setCoins] = useState(240);
  const [swapped, setSwapped] = useState(false);
  const [scene] = useState(() => new Choreography());
  useEffect(() => () => scene.close(), [scene]);

  const celebrate = () =>
    scene.run(async () => {
      title.current?.reset();
      for (const star of stars.current) star?.reset();
      scene.sound('audio/celebration_text_pops.mp3');
      await scene.step(title.current?.show());
      startConfetti(1000);
      await scene.stagger(stars.current, 120, (star) => {
        scene.sound('audio/ftue_bubble_pops.mp3', 1);
        return star?.show();
      });
      await scene.step(
        flyIn({
          from,
          to: counter,
          amount: 25,
          icon: picture('coin_icn'),
          onArrive: (amount) => {
            playSound('audio/coin_hit.mp3', -1);
            setCoins((coins) => coins + amount);
            void play(counter, motions.pulse);
          },
        }),
      );
    });

  return (
    <>
      <CenteredRow gap={10}>
        <DepthButton label="Celebrate" width={140} onTap={celebrate} />
        <DepthButton label="Swap" width={100} color="secondary" onTap={() => setSwapped(!swapped)} />
        <div ref={counter} className={styles.counter}>
          <img src={picture('coin_icn')} alt="" />
          <AnimatedNumber value={coins} duration={200} />
        </div>
      </CenteredRow>
      <Reveal ref={title} className={styles.praise}>
        Well drawn!
      </Reveal>
      <CenteredRow gap={6}>
        {[0, 1, 2].map((index) => (
          <Reveal
            key={index}
            ref={(star) => {
              stars.current[index] = star;
            }}
          >
            <img
              ref={index === 1 ? from : undefined}
              className={styles.star}
              src={picture('xp_icn')}
              alt=""
            />
          </Reveal>
        ))}
      </CenteredRow>
      <div className={styles.swap}>
        <SlideSwap
          play={swapped}
          outgoing={<SoundButton label="first">First view</SoundButton>}
          incoming={<SoundButton label="second">Second view</SoundButton>}
        />
      </div>
    </>
  );
}
