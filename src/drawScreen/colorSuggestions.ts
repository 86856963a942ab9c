import { isColorRecommendationIntroDue } from '../economy/palette/colorRecommendationIntro';
import type { Word } from '../records/Word';

interface ColorSuggestions {
  readonly suggestedColors: ReadonlySet<number>;
  readonly introduceColorsAfter?: number;
}

/** Colours are suggested to players who know their tools by now. */
const drawingsBefore = 17;

/** The colours that suit a word, and when the player first learns of such colours: `introduceAfter` milliseconds. */
export function colorSuggestions(
  word: Word,
  drawingNumber: number,
  introduceAfter: number,
): ColorSuggestions {
  const suggestedColors = new Set(drawingNumber > drawingsBefore ? word.colors : []);
  const isIntroDue = suggestedColors.size > 0 && isColorRecommendationIntroDue();
  return { suggestedColors, ...(isIntroDue && { introduceColorsAfter: introduceAfter }) };
}
