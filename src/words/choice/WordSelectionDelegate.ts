import type { Word } from '../../records/Word';
import type { EventProperties } from '../../registry/contracts/AppAnalytics';
import type { WordChoice } from '../../registry/contracts/WordService';

/** What a word is chosen for, such as a game of two or a group's canvas. */
export interface WordSelectionDelegate {
  /** Under which its words are kept. */
  readonly id: string;
  /** What analytics say of it. */
  readonly properties: EventProperties;
  /** The same words until one is picked. Fails while something that it needs is still loading. */
  offer(): WordChoice;
  /** Loads what only this place needs. */
  prepare?(): Promise<unknown>;
  refresh(old: WordChoice): WordChoice;
  /** Opens the drawing, in place of the words. */
  draw(word: Word): void;
}
