import type { PlayerInventoryResult } from '../../records/enumerations';
import { AppEventBus } from '../../registry/contracts/AppEventBus';
import { ShopPackService } from '../../registry/contracts/ShopPackService';
import { service } from '../../registry/services';
import { Bloc } from '../../state/Bloc';
import { openShop } from '../../ui/coins/openShop';
import { showToast } from '../../ui/overlays/toasts';

export interface ColorPurchaseState {
  /** The colour that was just bought. Cleared when the player selects another one. */
  readonly bought?: { readonly color: number; readonly name: string; readonly drawings: number };
  readonly purchasedAll: boolean;
}

export type ColorPurchaseEvent =
  | { readonly type: 'BuyColorEvent'; readonly color: number; readonly drawings: number }
  | { readonly type: 'BuyAllRecommendedColorsEvent'; readonly colors: readonly number[] }
  | { readonly type: 'ResetColorPurchaseEvent' }
  | { readonly type: 'PurchaseRefusedEvent' };

/** Sells the colours that suit the word being drawn. */
export class ColorPurchaseBloc extends Bloc<ColorPurchaseEvent, ColorPurchaseState> {
  constructor(
    private readonly recommendedColors: readonly number[],
    private readonly word: string,
  ) {
    super({ purchasedAll: false });
    this.resources.add(
      service(AppEventBus).subscribe(({ type }) => {
        if (type === 'InventoryRefusedEvent') this.add({ type: 'PurchaseRefusedEvent' });
      }),
    );
  }

  protected handle(event: ColorPurchaseEvent): void {
    const { purchasedAll } = this.state;
    switch (event.type) {
      case 'BuyColorEvent': {
        const { color, drawings } = event;
        if (this.isDone(this.buy(color, drawings))) {
          const { name } = service(ShopPackService).colorInfo(color);
          this.emit({ purchasedAll, bought: { color, name, drawings } });
        }
        return;
      }
      case 'BuyAllRecommendedColorsEvent':
        if (purchasedAll) return;
        if (this.isDone(this.buyAll(event.colors))) this.emit({ purchasedAll: true });
        return;
      case 'ResetColorPurchaseEvent':
        this.emit({ purchasedAll });
        return;
      case 'PurchaseRefusedEvent':
        this.emit({ purchasedAll: false });
    }
  }

  private buy(color: number, drawings: number): PlayerInventoryResult {
    const shop = service(ShopPackService);
    const price = shop.colorPrice(color, drawings);
    if (!this.recommendedColors.includes(color) || price <= 0) return 'incorrectInput';
    return shop.buyColors([color], drawings, price, 'recommended_color');
  }

  private buyAll(colors: readonly number[]): PlayerInventoryResult {
    return colors.length > 1 ? service(ShopPackService).buyRecommendedColorBundle(colors) : 'incorrectInput';
  }

  /** Opens the shop's page for coins if the player has too few. */
  private isDone(result: PlayerInventoryResult): boolean {
    if (result === 'insufficientBalance' || result === 'transactionNotALlowed') {
      void openShop('coinsAndBoosts', this.recommendedColors, this.word);
    } else if (result !== 'success') {
      showToast('Sorry! Something went wrong!');
    }
    return result === 'success';
  }
}
