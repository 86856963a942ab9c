import { type AnimationEvent, type ReactNode, useState } from 'react';
import { picture } from '../pictures/picture';
import styles from './decorations.module.css';

/** How long a particle is seen. */
const flight = 1300;

interface ParticleBurstProps {
  /** Milliseconds between two particles. */
  readonly every: number;
  readonly particle: (index: number) => ReactNode;
  /** A new way for a particle that sets out, in design pixels. */
  readonly way: () => { readonly x: number; readonly y: number };
  /** Widths in design pixels. */
  readonly size: () => number;
}

/** Particles fly out of the middle of the parent. As many as are seen at once take turns for ever. */
function ParticleBurst({ every, particle, way, size }: ParticleBurstProps) {
  const setOut = (element: HTMLElement) => {
    const { x, y } = way();
    const width = `calc(${size()} * var(--u))`;
    element.style.setProperty('--x', `calc(${x} * var(--hu))`);
    element.style.setProperty('--y', `calc(${y} * var(--hu))`);
    element.style.width = width;
    element.style.height = width;
    element.style.rotate = `${signed(30)}deg`;
  };
  const [indexes] = useState(() => Array.from({ length: Math.ceil(flight / every) }, (_, index) => index));
  return (
    <div
      className={styles.layer}
      aria-hidden="true"
      onAnimationIteration={(event: AnimationEvent) => setOut(event.target as HTMLElement)}
    >
      {indexes.map((index) => (
        <span
          key={index}
          ref={(element) => {
            if (element && !element.style.rotate) setOut(element);
          }}
          className={styles.particle}
          style={{ animationDelay: `${index * every}ms` }}
        >
          {particle(index)}
        </span>
      ))}
    </div>
  );
}

const signed = (most: number) => (Math.random() * 2 - 1) * most;
const either = (length: number) => (Math.random() < 0.5 ? -length : length);

const stars = ['ftue_reward_star_blue', 'ftue_reward_star_blue', 'ftue_reward_star_purple'] as const;

export function RewardStarBurst() {
  return (
    <ParticleBurst
      every={50}
      way={() => ({ x: signed(280), y: signed(280) })}
      size={() => 10 + Math.random() * 40}
      particle={(index) => <img src={picture(stars[index % stars.length]!)} alt="" />}
    />
  );
}

const letters = ['?', 'A', 'B', <Icon key="emoji" name="emoji_icn" />, <Icon key="tick" name="tick_icn" />];

function Icon({ name }: { name: 'emoji_icn' | 'tick_icn' }) {
  return <img src={picture(name)} alt="" />;
}

export function LetterTileBurst() {
  return (
    <ParticleBurst
      every={400}
      way={() => ({ x: either(Math.random() * 240), y: -0.8 * 240 })}
      size={() => 20}
      particle={(index) => letters[(index * 3) % letters.length]}
    />
  );
}
