import type { ShowAd } from './AdNetwork';

/** How often the game tries to load an ad. */
export const maxAttempts = 4;
/** Milliseconds after which the game goes on if an ad doesn't start, or doesn't end. */
const startTimeout = 8000;
const adTimeout = 180_000;

/** Holds one loaded ad for each placement, and loads the next one after it was shown. */
export class PreloadedAds<Placement extends string> {
  private readonly loaded = new Map<Placement, ShowAd>();
  private readonly loading = new Set<Placement>();

  constructor(private readonly load: ((placement: Placement) => Promise<ShowAd>) | undefined) {}

  has(placement: Placement): boolean {
    return this.loaded.has(placement);
  }

  async preload(placement: Placement): Promise<void> {
    if (!this.load || this.loaded.has(placement) || this.loading.has(placement)) return;
    this.loading.add(placement);
    for (let attempt = 1; attempt <= maxAttempts && !this.loaded.has(placement); attempt++) {
      try {
        this.loaded.set(placement, await this.load(placement));
      } catch (error) {
        console.warn(`The ad ${placement} cannot be loaded, attempt ${attempt}`, error);
      }
    }
    this.loading.delete(placement);
  }

  /** Returns false at once if no ad is loaded. */
  async show(placement: Placement, onShown: () => void = () => {}): Promise<boolean> {
    const show = this.loaded.get(placement);
    if (!show) return false;
    this.loaded.delete(placement);
    try {
      return await inTime(show, onShown);
    } catch (error) {
      console.warn(`The ad ${placement} cannot be shown`, error);
      return false;
    } finally {
      void this.preload(placement);
    }
  }
}

function inTime(show: ShowAd, onShown: () => void): Promise<boolean> {
  return new Promise((resolve, reject) => {
    let state: 'starting' | 'shown' | 'late' = 'starting';
    const limit = (milliseconds: number) =>
      setTimeout(() => {
        state = 'late';
        resolve(false);
      }, milliseconds);
    let timer = limit(startTimeout);
    show(() => {
      if (state !== 'starting') return state === 'shown';
      state = 'shown';
      clearTimeout(timer);
      timer = limit(adTimeout);
      onShown();
      return true;
    })
      .then(resolve, reject)
      .finally(() => clearTimeout(timer));
  });
}
