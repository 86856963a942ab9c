import { type CSSProperties, type ReactNode, useState } from 'react';
import { picture } from '../pictures/picture';
import styles from './decorations.module.css';

/** Milliseconds that a particle is visible. */
const flight = 1300;
/** Each particle repeats three random paths, enough that nobody notices the repetition. */
const flights = [1, 2, 3];

interface ParticleBurstProps {
  /** Milliseconds between two particles. */
  readonly every: number;
  readonly particle: (index: number) => ReactNode;
  /** Returns how far the next flight goes, in design pixels. */
  readonly way: () => { readonly x: number; readonly y: number };
  /** Width in design pixels, and the scale of a flight. */
  readonly width: number;
  readonly scale?: () => number;
}

/** Particles fly out of the middle of the parent endlessly. Pure CSS animation, without a script for each frame. */
function ParticleBurst({ every, particle, way, width, scale = () => 1 }: ParticleBurstProps) {
  const [styleOf] = useState(() =>
    Array.from({ length: Math.ceil(flight / every) }, (_, index) => {
      const ways = flights.flatMap((number) => {
        const { x, y } = way();
        return [
          [`--x${number}`, `calc(${x} * var(--hu))`],
          [`--y${number}`, `calc(${y} * var(--hu))`],
          [`--scale${number}`, scale()],
        ];
      });
      return {
        ...Object.fromEntries(ways),
        width: `calc(${width} * var(--u))`,
        height: `calc(${width} * var(--u))`,
        rotate: `${signed(30)}deg`,
        animationDelay: `${index * every}ms`,
        animationDuration: `${flights.length * flight}ms`,
      } as CSSProperties;
    }),
  );
  return (
    <div className={styles.layer} aria-hidden="true">
      {styleOf.map((style, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they never change places
        <span key={index} className={styles.particle} style={style}>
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
      width={50}
      scale={() => 0.2 + Math.random() * 0.8}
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
      width={20}
      particle={(index) => letters[(index * 3) % letters.length]}
    />
  );
}
