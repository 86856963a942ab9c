import { isColorRecommendationIntroDue } from '../economy/palette/colorRecommendationIntro';
import type { Word } from '../records/Word';

interface ColorSuggestions {
  readonly suggestedColors: ReadonlySet<number>;
  readonly introduceColorsAfter?: number;
}

/** Number of sent drawings before colours are suggested. New players learn the tools first. */
const drawingsBefore = 17;

/**
 * Returns the colours that suit a word. `introduceAfter` is set if the player has yet to learn about them: the
 * milliseconds until the hint.
 */
export function colorSuggestions(
  word: Word,
  drawingNumber: number,
  introduceAfter: number,
): ColorSuggestions {
  const suggestedColors = new Set(drawingNumber > drawingsBefore ? word.colors : []);
  const isIntroDue = suggestedColors.size > 0 && isColorRecommendationIntroDue();
  return { suggestedColors, ...(isIntroDue && { introduceColorsAfter: introduceAfter }) };
}
