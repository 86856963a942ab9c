import { TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { service } from '../../registry/services';
import { appNavigator } from '../navigation/Navigator';

export type ShopTab = 'coinsAndBoosts' | 'colors';

declare module '../navigation/Navigator' {
  interface Routes {
    /** `colors` suit the word being drawn, as 32-bit ARGB. */
    '/shop': [tab?: ShopTab, colors?: readonly number[], word?: string];
  }
}

/** Resolves when the shop is closed. */
export async function openShop(
  tab: ShopTab = 'coinsAndBoosts',
  colors: readonly number[] = [],
  word = '',
): Promise<void> {
  service(AppAnalytics).logEvent(TrackingEvent.shopView);
  await appNavigator.push('/shop', [tab, colors, word]);
}
