import { type Ref, useImperativeHandle, useRef } from 'react';
import { flyIn } from '../motion/flyIn';
import type { Motion } from '../motion/motions';
import { play, type Target } from '../motion/play';
import { picture } from '../pictures/picture';
import { playSound } from '../playSound';
import { groupDigits } from '../text';
import { CoinPill } from './CoinPill';

export interface CoinCounterHandle {
  /** Lets coins fly in from `source` and counts them; resolves when all have arrived. */
  flyCoins(count: number, source: Target): Promise<void>;
  /** Sets the balance without coins flying, when it has grown in another way. */
  show(coins: number): void;
}

interface CoinCounterProps {
  readonly startingCoins: number;
  readonly ref?: Ref<CoinCounterHandle>;
}

const pulse: Motion = {
  frames: [{ scale: '1' }, { scale: '0.95', offset: 0.5 }, { scale: '1' }],
  duration: 100,
};

/** A balance that only changes when coins land in it, not when the player's inventory does. */
export function CoinCounter({ startingCoins, ref }: CoinCounterProps) {
  const pill = useRef<HTMLSpanElement>(null);
  const coin = useRef<HTMLImageElement>(null);
  const text = useRef<HTMLSpanElement>(null);
  const shown = useRef(startingCoins);

  useImperativeHandle(ref, () => {
    const show = (coins: number) => {
      shown.current = coins;
      if (text.current) text.current.textContent = groupDigits(coins);
    };
    return {
      show,
      flyCoins: (amount, from) =>
        flyIn({
          from,
          to: coin,
          amount,
          icon: picture('coin_icn'),
          onArrive: (count) => {
            show(shown.current + count);
            playSound('audio/coin_hit.mp3', -1);
            void play(pill, pulse);
          },
        }),
    };
  }, []);

  return (
    <CoinPill ref={pill} coin={coin} amount={startingCoins}>
      <span ref={text}>{groupDigits(startingCoins)}</span>
    </CoinPill>
  );
}
