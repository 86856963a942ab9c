import type { Subject } from 'rxjs';
import { serviceKey } from '../Registry';

/** Events that matter in other parts of the app than the one that sends them. */
export type AppEvent =
  | { readonly type: 'ShopShownEvent'; readonly shown: boolean }
  | { readonly type: 'RewardedAdShownEvent'; readonly shown: boolean }
  /** Sent when the backend refuses a gain or a purchase that the player has already seen. It is undone. */
  | { readonly type: 'InventoryRefusedEvent' };

export type AppEventBus = Subject<AppEvent>;
export const AppEventBus = serviceKey<AppEventBus>('AppEventBus');
