import type { Ref } from 'react';
import { type PictureName, picture } from '../pictures/picture';
import styles from './celebration.module.css';
import { RisingReveal, type RisingRevealHandle } from './RisingReveal';

const praises = {
  fantastic: ['fantastic_text', 'Fantastic!'],
  scrawlicious: ['scrawlicious_text', 'Scrawlicious!'],
  smartyPaints: ['smarty_paints_text', 'Smarty paints!'],
  artyCongrats: ['arty_congrats_text', 'Arty congrats!'],
  scrawlixful: ['scrawlixful_text', 'Scrawlixful!'],
  bravo: ['bravo', 'Bravo!'],
} satisfies Readonly<Record<string, readonly [PictureName, string]>>;
export type Praise = keyof typeof praises;
const streakPraises: readonly Praise[] = ['scrawlicious', 'smartyPaints', 'artyCongrats', 'scrawlixful'];

/** Every fifth game of a streak has its own words of praise. */
function praiseFor(streak = 1): Praise {
  return (streak % 5 === 0 && streakPraises[(((streak % 20) + 20) % 20) / 5]) || 'fantastic';
}

interface PraiseImageProps {
  readonly streak?: number;
  readonly praise?: Praise;
  readonly ref: Ref<RisingRevealHandle>;
}

export function PraiseImage({ streak, praise = praiseFor(streak), ref }: PraiseImageProps) {
  const [name, words] = praises[praise];
  return (
    <RisingReveal ref={ref} sound="audio/celebration_text_pops.mp3" className={styles.praise}>
      <img src={picture(name)} alt={words} />
    </RisingReveal>
  );
}
