import { difficultyLevels } from '../records/enumerations';
import type { InspirationAsset } from '../records/InspirationAsset';
import type { Word } from '../records/Word';
import { Disposer } from '../state/Disposer';
import { searchByWord } from './searchByWord';

const tryAgain = 5000;

/**
 * Loads the pictures for the word being drawn. A picture that the player has taken costs nothing more until the drawing
 * is finished.
 */
export class DrawingInspirationLoader {
  private readonly resources = new Disposer();
  private assets: readonly InspirationAsset[] = [];
  private recommended: readonly InspirationAsset[] = [];
  private readonly ready: Promise<void>;

  constructor(
    readonly word: Word,
    /** The drawing's own list, which is saved together with it. */
    private readonly saved: InspirationAsset[] = [],
  ) {
    this.ready = new Promise((resolve) => void this.load(resolve));
  }

  get savedAssets(): readonly InspirationAsset[] {
    return [...this.saved];
  }

  /** Returns the pictures that the player hasn't taken yet, easiest first. */
  async unsavedAssetsByDifficulty(): Promise<readonly InspirationAsset[]> {
    await this.ready;
    const level = ({ difficulty }: InspirationAsset) => difficultyLevels.indexOf(difficulty);
    return this.assets.filter(({ id }) => !this.isSaved(id)).sort((a, b) => level(a) - level(b));
  }

  async loadedRecommendedAssets(): Promise<readonly InspirationAsset[]> {
    await this.ready;
    return this.recommended.filter(({ id }) => !this.isSaved(id));
  }

  saveAsset(asset: InspirationAsset): void {
    if (!this.isSaved(asset.id)) this.saved.push(asset);
  }

  isSaved(id: string): boolean {
    return this.saved.some((asset) => asset.id === id);
  }

  /** Returns the picture with the price that it has for this word, since a search may give another one. */
  offered(asset: InspirationAsset): InspirationAsset {
    return this.assets.find(({ id }) => id === asset.id) ?? asset;
  }

  close(): void {
    this.resources.dispose();
  }

  private async load(resolve: () => void): Promise<void> {
    const { word, wordType, categoryId } = this.word;
    const found = await searchByWord(word, { categoryId: wordType === 'normal' ? -1 : categoryId });
    if (found.hasFailed) {
      this.resources.after(tryAgain, () => void this.load(resolve));
      return;
    }
    this.assets = found.assets;
    this.recommended = found.recommendedAssets;
    resolve();
  }
}
