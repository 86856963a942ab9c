import { useEffect } from 'react';
import { prefersReducedMotion } from '../../ui/motion/prefersReducedMotion';
import { picture } from '../../ui/pictures/picture';
import { playSound } from '../../ui/playSound';
import list from './list.module.css';
import styles from './NoFriends.module.css';

const flight = 'M120 104C170 128 196 112 196 88 196 68 168 68 168 88 168 116 228 106 258 66';
const stars = [
  [24, 28],
  [176, 26],
  [222, 132],
  [330, 118],
  [152, 140],
  [206, 52],
] as const;

/** Tells players without friends to send a drawing. Pencilo shows how. */
export function NoFriends() {
  const isCalm = prefersReducedMotion();
  useEffect(() => {
    if (!isCalm) playSound('audio/whoosh.mp3');
  }, [isCalm]);
  return (
    <section className={`${list.list} ${styles.card}`}>
      <svg className={styles.sky} viewBox="0 0 352 160" aria-hidden="true">
        {stars.map(([x, y]) => (
          <circle key={x} cx={x} cy={y} r="2.2" />
        ))}
        <path className={styles.moon} d="M318 128a20 20 0 1 1-18-28 16 16 0 0 0 18 28Z" />
        <path className={styles.flight} d={flight} />
        <image
          href={picture('pencilo')}
          x="28"
          y="34"
          width="118"
          height="148"
          transform="rotate(8 87 108)"
        />
        <g>
          <image
            href={picture('paper_plane')}
            x="-20"
            y="-48"
            width="92"
            height="78"
            transform="rotate(-4)"
          />
          <animateMotion dur={isCalm ? '1ms' : '900ms'} fill="freeze" path={flight} />
        </g>
      </svg>
      <h2>You don't have any friends yet!</h2>
      <p>To add friends, send them a drawing.</p>
    </section>
  );
}
