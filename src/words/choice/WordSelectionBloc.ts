import { filter, take } from 'rxjs';
import { TrackingEvent } from '../../records/tracking';
import type { Word } from '../../records/Word';
import { AdService } from '../../registry/contracts/AdService';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { type WordChoice, WordService } from '../../registry/contracts/WordService';
import { service } from '../../registry/services';
import { choiceProperties, wordProperties } from '../../services/analytics/wordProperties';
import { Bloc } from '../../state/Bloc';
import { tryUntilDone } from '../../state/tryUntilDone';
import { payWithCoins } from '../../ui/coins/payWithCoins';
import type { WordSelectionDelegate } from './WordSelectionDelegate';

export const refreshPrice = 5;

export interface WordSelectionState {
  /** Undefined while the words are loading. */
  readonly choice?: WordChoice;
  /** True after a failed attempt to load them, while the next ones follow. */
  readonly failed?: boolean;
}

export type WordSelectionEvent =
  { readonly type: 'WordChosenEvent'; readonly word: Word } | { readonly type: 'WordRefreshEvent' };

/** Offers the words for a drawing, and opens the drawing of the picked one. */
export class WordSelectionBloc extends Bloc<WordSelectionEvent, WordSelectionState> {
  private isOpening = false;

  constructor(private readonly delegate: WordSelectionDelegate) {
    super({});
    try {
      this.offer();
    } catch {
      void this.load();
    }
  }

  begin(): void {
    const offered = this.changes.pipe(
      filter(({ choice }) => choice !== undefined),
      take(1),
    );
    this.resources.add(offered.subscribe(({ choice }) => this.delegate.onOffered?.(choice!)));
  }

  protected handle(event: WordSelectionEvent): void | Promise<void> {
    switch (event.type) {
      case 'WordChosenEvent':
        return this.choose(event.word);
      case 'WordRefreshEvent':
        return this.refresh();
    }
  }

  private async load(): Promise<void> {
    const attempt = async () => {
      try {
        await Promise.all([service(WordService).loaded(), this.delegate.prepare?.()]);
        this.offer();
      } catch (error) {
        this.emit({ failed: true });
        throw error;
      }
    };
    await tryUntilDone(attempt, () => !this.closed);
  }

  private offer(): void {
    if (this.closed) return;
    this.emit({ choice: this.delegate.offer() });
  }

  private refresh(): void {
    const { choice } = this.state;
    if (!choice || !payWithCoins(refreshPrice, 'word_refresh')) return;
    this.emit({ choice: this.delegate.refresh(choice) });
  }

  private async choose(word: Word): Promise<void> {
    const { choice } = this.state;
    if (!choice || this.isOpening) return;
    service(AppAnalytics).logEvent(TrackingEvent.wordSelected, {
      ...this.delegate.properties,
      ...wordProperties(word),
      ...choiceProperties(choice),
    });
    this.isOpening = true;
    try {
      if (await this.unlock(word)) this.openDrawing(word);
    } finally {
      this.isOpening = false;
    }
  }

  /** Returns whether the word may be drawn. Special words cost coins or watching an ad. */
  private async unlock(word: Word): Promise<boolean> {
    if (word.wordType === 'dailySpecial') {
      const price = service(WordService).dailySpecialWordPrice(word.word);
      return price === 0 || payWithCoins(price, 'daily_special_word');
    }
    const ads = service(AdService);
    if (word.categoryId <= 0 || !ads.offersRewards) return true;
    service(AppAnalytics).logEvent(TrackingEvent.adW2EClick, { ad_unit_id: 'specialWordsW2E' });
    return !ads.isRewardedAdReady('specialWordsW2E') || ads.showRewardedAd('specialWordsW2E');
  }

  /**
   * The offered words are cleared only when the drawing opens, so that leaving and returning never gives new ones for
   * free.
   */
  private openDrawing(word: Word): void {
    if (this.closed) return;
    service(WordService).clearCachedWordChoice(this.delegate.id);
    // Closed first, so that a quick tap on a second word has no effect.
    this.close();
    this.delegate.draw(word);
  }
}
