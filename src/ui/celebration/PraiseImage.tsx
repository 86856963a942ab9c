import type { Ref } from 'react';
import { type PictureName, picture } from '../pictures/picture';
import styles from './celebration.module.css';
import { RisingReveal, type RisingRevealHandle } from './RisingReveal';

const praises: readonly (readonly [PictureName, string])[] = [
  ['scrawlicious_text', 'Scrawlicious!'],
  ['smarty_paints_text', 'Smarty paints!'],
  ['arty_congrats_text', 'Arty congrats!'],
  ['scrawlixful_text', 'Scrawlixful!'],
];

/** Every fifth game of a streak is praised in its own words. */
function praiseFor(streak = 1): readonly [PictureName, string] {
  return (streak % 5 === 0 && praises[(((streak % 20) + 20) % 20) / 5]) || ['fantastic_text', 'Fantastic!'];
}

export function PraiseImage({ streak, ref }: { streak?: number; ref: Ref<RisingRevealHandle> }) {
  const [name, words] = praiseFor(streak);
  return (
    <RisingReveal ref={ref} sound="audio/celebration_text_pops.mp3" className={styles.praise}>
      <img src={picture(name)} alt={words} />
    </RisingReveal>
  );
}
