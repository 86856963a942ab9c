import type { Ref } from 'react';
import { AudioService } from '../../registry/contracts/AudioService';
import { service } from '../../registry/services';
import { AnimatedNumber } from '../motion/AnimatedNumber';
import { useOnChange } from '../motion/useOnChange';
import { groupDigits } from '../text';
import { CoinPill } from './CoinPill';

export interface CoinBalanceProps {
  readonly coins: number;
  /** Makes no sound when the balance changes. */
  readonly muted?: boolean;
  readonly background?: string;
  readonly coin?: Ref<HTMLImageElement>;
}

/** The number of coins. Counts up or down to each new balance. */
export function CoinBalance({ coins, muted = false, background, coin }: CoinBalanceProps) {
  useOnChange(coins, () => {
    if (!muted) service(AudioService).playSoundAfter(50, 'audio/celebration_coins_split.mp3', 1);
  });
  return (
    <CoinPill amount={coins} background={background} coin={coin}>
      <AnimatedNumber value={coins} duration={200} format={groupDigits} />
    </CoinPill>
  );
}
