import type { Word } from '../../records/Word';
import type { EventProperties } from '../../registry/contracts/AppAnalytics';
import type { WordChoice } from '../../registry/contracts/WordService';

/** Connects the word selection to the game or group canvas for which a word is chosen. */
export interface WordSelectionDelegate {
  /** Id under which the offered words are saved. */
  readonly id: string;
  /** Properties for analytics. */
  readonly properties: EventProperties;
  /** Returns the same words until one is picked. Fails while required data is loading. */
  offer(): WordChoice;
  /** Called once, when the words are on the page. */
  onOffered?(choice: WordChoice): void;
  /** Loads data that `offer` needs besides the words. */
  prepare?(): Promise<unknown>;
  refresh(old: WordChoice): WordChoice;
  /** Opens the drawing, which replaces the word selection. */
  draw(word: Word): void;
}
