import { type ReactNode, useRef } from 'react';
import { FitText } from '../ui/frame/FitText';
import { GettingReadyLabel } from '../ui/loading/GettingReadyLabel';
import type { Choreography } from '../ui/motion/Choreography';
import { type Motion, motions } from '../ui/motion/motions';
import { useChoreography } from '../ui/motion/useChoreography';
import { picture } from '../ui/pictures/picture';
import { screenSize } from '../ui/units';
import styles from './VersusHeader.module.css';

/** Size of the avatars in design pixels. */
export const versusAvatarSize = 82;

interface VersusHeaderProps {
  readonly ownAvatar: ReactNode;
  readonly opponentAvatar: ReactNode;
  readonly opponentName: string;
  readonly ownLevel?: number;
  /** If undefined, no level shows under the opponent. */
  readonly opponentLevel?: number;
}

const swell: Motion = {
  frames: [
    { opacity: 0, scale: '0' },
    { opacity: 1, scale: '1.3', offset: 0.33 },
    { opacity: 1, scale: '1' },
  ],
  duration: 300,
};
const grow: Motion = { ...motions.grow, duration: 200 };

/** Two players face to face. They fly in from the edges, rise, and land beside the "vs". */
export function VersusHeader(props: VersusHeaderProps) {
  const { ownAvatar, opponentAvatar, opponentName, ownLevel, opponentLevel } = props;
  const own = useRef<HTMLDivElement>(null);
  const opponent = useRef<HTMLDivElement>(null);
  const title = useRef<HTMLHeadingElement>(null);
  const versus = useRef<HTMLDivElement>(null);
  const ownLabels = useRef<HTMLDivElement>(null);
  const opponentLabels = useRef<HTMLDivElement>(null);
  const tools = useRef<HTMLImageElement>(null);
  const ready = useRef<HTMLDivElement>(null);

  useChoreography(async (scene: Choreography) => {
    await Promise.all([
      scene.play(own, flight(1), { delay: 500 }),
      scene.play(opponent, flight(-1), { delay: 500 }),
      scene.play(title, grow, { delay: 1000 }),
      scene.play(versus, swell, { delay: 1200 }),
      scene.play(ownLabels, grow, { delay: 1300, duration: 100 }),
      scene.play(opponentLabels, grow, { delay: 1400, duration: 100 }),
      scene.play(tools, motions.pop, { delay: 1400 }),
      scene.play(ready, motions.fade, { delay: 1500, duration: 100 }),
    ]);
  });

  const background = { backgroundImage: `url("${picture('background_flat')}")` };
  return (
    <div className={styles.versus} style={background}>
      <img className={styles.band} src={picture('battle_screen_bg')} alt="" />
      <h1 ref={title} className={styles.title}>
        <img className={styles.pencilo} src={picture('pencilo')} alt="" />
        <img className={styles.call} src={picture('battle_lets_scrawlix_title')} alt="Let's Scrawlix!" />
      </h1>
      <div ref={own} className={styles.side} data-side="own">
        {ownAvatar}
        <div ref={ownLabels}>
          <div className={styles.name}>You</div>
          {ownLevel !== undefined && <div className={styles.level}>LEVEL {ownLevel}</div>}
        </div>
      </div>
      <div ref={opponent} className={styles.side} data-side="opponent">
        {opponentAvatar}
        <div ref={opponentLabels}>
          <div className={styles.name}>{opponentName}</div>
          {opponentLevel !== undefined && <div className={styles.level}>LEVEL {opponentLevel}</div>}
        </div>
      </div>
      <div ref={versus} className={styles.sign}>
        <FitText>vs</FitText>
      </div>
      <img ref={tools} className={styles.tools} src={picture('tab_games_icn')} alt="" />
      <div ref={ready} className={styles.ready}>
        <GettingReadyLabel />
      </div>
    </div>
  );
}

/**
 * Flies in from the edge, rises in a curve, rests briefly and lands. `direction` is 1 for the left player, -1 for the
 * right one.
 */
function flight(direction: 1 | -1): Motion {
  const { width, height } = screenSize();
  const [unitX, unitY] = [width / 390, height / 844];
  const edge = 122 * unitX;
  const rest = { x: 0.1 * width, y: 0.45 * height - (versusAvatarSize / 2) * unitY };
  const start = { x: -edge, y: 0.45 * height };
  const bend = 0.5 * width - 0.55 * edge;
  const top = { x: 0.1 * width, y: start.y - 150 * unitY };
  const at = ({ x, y }: { x: number; y: number }, offset: number): Keyframe => ({
    translate: `${direction * (x - rest.x)}px ${y - rest.y}px`,
    offset,
  });
  const curve = (t: number) => {
    const s = 1 - t;
    const [a, b, c, d] = [s * s * s, 3 * s * s * t, 3 * s * t * t, t * t * t];
    return {
      x: a * start.x + (b + c) * bend + d * top.x,
      y: (a + b) * start.y + (c + d) * top.y,
    };
  };
  const steps = 8;
  const rising = Array.from({ length: steps + 1 }, (_, step) =>
    at(curve(step / steps), (step / steps) * 0.57),
  );
  const frames = [...rising, at(top, 0.71), { translate: '0 0', offset: 1 }];
  return { frames, duration: 700 };
}
