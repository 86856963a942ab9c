import { actionOf } from '../data/progression/actionOf';
import type { GroupDrawing } from '../records/DrawingData';
import type { EventProperties } from '../registry/contracts/AppAnalytics';
import { LevelProgressionService, type ProgressResult } from '../registry/contracts/LevelProgressionService';
import { WordChoiceService } from '../registry/contracts/WordService';
import { service } from '../registry/services';
import { whenStill } from '../state/waits';
import { type DrawingFacts, logDrawingComplete } from './drawingAnalytics';
import { payForDrawing } from './payForDrawing';

/**
 * Called when a drawing for a group has been stored. Takes its cost, remembers the word, logs the drawing and returns
 * the gained experience.
 */
export function settleGroupDrawing(
  place: EventProperties,
  drawing: GroupDrawing,
  facts: DrawingFacts,
): ProgressResult | undefined {
  const { word } = drawing.meta;
  payForDrawing(facts);
  // First, since the game may be closed at any time now.
  service(WordChoiceService).recordDrawnWord(word, facts.drawingNumber);
  void whenStill().then(() => logDrawingComplete(place, drawing, facts));
  return service(LevelProgressionService).addActionXp(actionOf('draw', word));
}
