import { useRef } from 'react';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';
import { CoinCounter, type CoinCounterHandle } from '../coins/CoinCounter';
import type { Prize } from './GuessCelebration';
import { RewardBanner, type RewardBannerHandle } from './RewardBanner';

export interface WonCoins {
  /** The balance before the win. */
  readonly before: number;
  readonly won: number;
}

/** A prize of coins, which fly from the banner to the player's balance. */
export function useCoinPrize({ before, won }: WonCoins, xp = 0): Prize {
  const banner = useRef<RewardBannerHandle>(null);
  const balance = useRef<CoinCounterHandle>(null);
  return {
    banner: <RewardBanner ref={banner} amount={won} xp={xp} />,
    balance: <CoinCounter ref={balance} startingCoins={before} />,
    async award(scene) {
      await scene.step(banner.current?.show());
      await scene.wait(1400);
      await scene.motion(balance.current?.flyCoins(won, banner.current?.amountIcon));
      await scene.wait(400);
    },
    showXp() {
      void banner.current?.showXp();
      return banner.current?.xpIcon;
    },
    onLevelUp: () => balance.current?.show(service(InventoryService).inventory.coins),
  };
}
