import type { ShopPack } from '../../records/ShopPack';
import { AdService } from '../../registry/contracts/AdService';
import { AppEventBus } from '../../registry/contracts/AppEventBus';
import { ShopPackService } from '../../registry/contracts/ShopPackService';
import { service } from '../../registry/services';
import { Bloc } from '../../state/Bloc';
import { showToast } from '../../ui/overlays/toasts';

export interface ShopState {
  /** 'failed' if the packs couldn't be loaded. */
  readonly stock: 'loading' | 'ready' | 'failed';
  /** Packs that were bought during this visit. */
  readonly addedPackIds: readonly string[];
}

export type ShopEvent =
  | { readonly type: 'OpenShopEvent' }
  | { readonly type: 'BuyShopPackEvent'; readonly pack: ShopPack }
  /** Offers all packs again. Sent when the visit ends or the backend has refused a purchase. */
  | { readonly type: 'ForgetPurchasesEvent' };

export class ShopBloc extends Bloc<ShopEvent, ShopState> {
  constructor() {
    super({ stock: 'loading', addedPackIds: [] });
    this.resources.add(
      service(AppEventBus).subscribe(({ type }) => {
        if (type === 'InventoryRefusedEvent') this.add({ type: 'ForgetPurchasesEvent' });
      }),
    );
    // For the free coins that are offered when the player leaves, whichever tab was open.
    service(AdService).preloadRewardedAd('shopCoinsW2E');
    this.add({ type: 'OpenShopEvent' });
  }

  begin(): void {
    const events = service(AppEventBus);
    events.next({ type: 'ShopShownEvent', shown: true });
    this.resources.add(() => events.next({ type: 'ShopShownEvent', shown: false }));
  }

  protected handle(event: ShopEvent): void | Promise<void> {
    switch (event.type) {
      case 'OpenShopEvent':
        return this.open();
      case 'BuyShopPackEvent':
        return this.buy(event.pack);
      case 'ForgetPurchasesEvent':
        this.emit({ ...this.state, addedPackIds: [] });
    }
  }

  private async open(): Promise<void> {
    this.emit({ ...this.state, stock: 'loading' });
    const stock = await service(ShopPackService)
      .loaded()
      .then(
        () => 'ready' as const,
        () => 'failed' as const,
      );
    this.emit({ ...this.state, stock });
  }

  private buy(pack: ShopPack): void {
    const { addedPackIds } = this.state;
    // A second tap may arrive before the price is replaced by the mark of a purchase.
    if (addedPackIds.includes(pack.id)) return;
    const result = service(ShopPackService).purchaseColorPack(pack);
    if (result === 'success') this.emit({ ...this.state, addedPackIds: [...addedPackIds, pack.id] });
    else if (result === 'insufficientBalance' || result === 'transactionNotALlowed')
      showToast('Not enough coins');
    else showToast('Sorry! Something went wrong!');
  }
}
