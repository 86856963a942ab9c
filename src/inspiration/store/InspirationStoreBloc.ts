import { concat, debounceTime, from, map, of, Subject, switchMap } from 'rxjs';
import type { InspirationAsset } from '../../records/InspirationAsset';
import { TrackingEvent } from '../../records/tracking';
import { AdService } from '../../registry/contracts/AdService';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';
import { Bloc } from '../../state/Bloc';
import { delayMilliseconds } from '../../state/waits';
import { openShop } from '../../ui/coins/openShop';
import { showFailed } from '../../ui/overlays/toasts';
import type { DrawingInspirationLoader } from '../DrawingInspirationLoader';
import { searchByWord } from '../searchByWord';

export interface InspirationSearchState {
  /** The text as the player typed it. */
  readonly query: string;
  readonly status: 'searching' | 'exists' | 'failed';
  readonly found: readonly InspirationAsset[];
}

export interface InspirationStoreState {
  /** The page that covers the store's first one. */
  readonly page?: 'allAssets' | 'search';
  /** The picture that is shown large. */
  readonly chosen?: InspirationAsset;
  readonly isLoading: boolean;
  readonly isAdMissing: boolean;
  readonly assets: readonly InspirationAsset[];
  readonly recommended: readonly InspirationAsset[];
  /** Pictures that the player has already taken for this drawing. */
  readonly saved: readonly InspirationAsset[];
  readonly search?: InspirationSearchState;
}

export type InspirationStoreEvent =
  | { readonly type: 'LoadInspirationStore' | 'OpenAllAssets' | 'OpenInspirationSearch' }
  /** Closes the topmost page. */
  | { readonly type: 'CloseInspirationPage' }
  | { readonly type: 'InspirationQueryChanged'; readonly query: string }
  | { readonly type: 'InspirationAssetTapped' | 'AddInspirationAsset'; readonly asset: InspirationAsset };

interface InspirationStoreOptions {
  readonly loader: DrawingInspirationLoader;
  readonly onPicked: (asset: InspirationAsset) => void;
  /** Closes the store. */
  readonly leave: () => void;
}

const typingPause = 500;
/** Milliseconds that an ad gets to finish loading. */
const adLoadTimeout = 1000;
const placement = 'guessGiveUpW2E';

/** Shows the pictures for a word, searches for others, and sells them. */
export class InspirationStoreBloc extends Bloc<InspirationStoreEvent, InspirationStoreState> {
  private readonly queries = new Subject<string>();
  private isBuying = false;

  constructor(private readonly options: InspirationStoreOptions) {
    super({ isLoading: false, isAdMissing: false, assets: [], recommended: [], saved: [] });
    this.resources.add(
      this.queries
        .pipe(
          debounceTime(typingPause),
          switchMap((query) => this.search(query)),
        )
        .subscribe((search) => this.emit({ ...this.state, search })),
    );
    this.add({ type: 'LoadInspirationStore' });
    service(AdService).preloadRewardedAd(placement);
  }

  protected handle(event: InspirationStoreEvent): void | Promise<void> {
    const { state } = this;
    switch (event.type) {
      case 'LoadInspirationStore':
        return this.load();
      case 'OpenAllAssets':
        return this.emit({ ...state, page: 'allAssets' });
      case 'OpenInspirationSearch':
        return this.emit({ ...state, page: 'search', search: undefined });
      case 'CloseInspirationPage':
        if (state.isAdMissing) return this.emit({ ...state, isAdMissing: false });
        if (state.chosen) return this.emit({ ...state, chosen: undefined });
        this.queries.next('');
        return this.emit({ ...state, page: undefined, search: undefined });
      case 'InspirationQueryChanged':
        this.queries.next(event.query.trim());
        return undefined;
      case 'InspirationAssetTapped':
        if (this.options.loader.isSaved(event.asset.id)) return this.finish(event.asset);
        return this.emit({ ...state, chosen: event.asset });
      case 'AddInspirationAsset':
        return this.buy(event.asset);
    }
  }

  private async load(): Promise<void> {
    if (this.state.isLoading) return;
    const { loader } = this.options;
    this.emit({ ...this.state, isLoading: true, saved: loader.savedAssets });
    const assets = await loader.unsavedAssetsByDifficulty();
    const recommended = await loader.loadedRecommendedAssets();
    this.emit({ ...this.state, isLoading: false, assets, recommended });
  }

  private search(query: string) {
    if (query === '') return of(undefined);
    const { loader } = this.options;
    const answer = searchByWord(`${query} ${loader.word.word}`, {
      limit: 100,
      searchOnlyRecommendations: true,
      userSearch: true,
    });
    const waiting: InspirationSearchState = { query, status: 'searching', found: [] };
    return concat(
      of(waiting),
      from(answer).pipe(
        map(({ assets, recommendedAssets, hasFailed }): InspirationSearchState => {
          const found = [...assets, ...recommendedAssets].map((asset) => loader.offered(asset));
          return { query, status: hasFailed ? 'failed' : 'exists', found };
        }),
      ),
    );
  }

  /** Sells one picture at a time. It is added only once it is paid for. */
  private async buy(asset: InspirationAsset): Promise<void> {
    if (this.isBuying) return;
    this.isBuying = true;
    try {
      service(AppAnalytics).logEvent(TrackingEvent.viewInspirationStore, { step: 'add' });
      const isOwned = this.options.loader.isSaved(asset.id);
      if (isOwned || (await this.pay(asset))) this.finish(asset);
    } finally {
      this.isBuying = false;
    }
  }

  private async pay({ costType, cost }: InspirationAsset): Promise<boolean> {
    if (costType === 'free') return true;
    if (costType === 'w2e') return this.watchAd();
    const inventory = service(InventoryService);
    if (inventory.inventory.coins < cost) {
      await openShop();
      return false;
    }
    const result = inventory.spendCoins(cost, 'inspiration');
    if (result !== 'success') showFailed();
    return result === 'success';
  }

  private async watchAd(): Promise<boolean> {
    const ads = service(AdService);
    if (!ads.isRewardedAdReady(placement)) {
      ads.preloadRewardedAd(placement);
      await delayMilliseconds(adLoadTimeout);
    }
    if (ads.isRewardedAdReady(placement)) return !this.closed && ads.showRewardedAd(placement);
    this.emit({ ...this.state, isAdMissing: true });
    return false;
  }

  /** Saves the picture first, so that players who have left meanwhile don't lose what they paid for. */
  private finish(asset: InspirationAsset): void {
    const { loader, onPicked, leave } = this.options;
    loader.saveAsset(asset);
    if (this.closed) return;
    onPicked(asset);
    leave();
  }
}
