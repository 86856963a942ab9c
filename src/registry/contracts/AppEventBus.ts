import type { Subject } from 'rxjs';
import { serviceKey } from '../Registry';

/** Things that happen in one place of the app and matter in another. */
export type AppEvent =
  | { readonly type: 'ShopShownEvent'; readonly shown: boolean }
  | { readonly type: 'RewardedAdShownEvent'; readonly shown: boolean }
  /** A change of the inventory that the player has seen was refused and is taken back. */
  | { readonly type: 'InventoryRefusedEvent' };

export type AppEventBus = Subject<AppEvent>;
export const AppEventBus = serviceKey<AppEventBus>('AppEventBus');
