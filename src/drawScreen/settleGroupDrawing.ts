import { actionOf } from '../data/progression/actionOf';
import type { GroupDrawing } from '../records/DrawingData';
import type { EventProperties } from '../registry/contracts/AppAnalytics';
import { LevelProgressionService, type ProgressResult } from '../registry/contracts/LevelProgressionService';
import { WordChoiceService } from '../registry/contracts/WordService';
import { service } from '../registry/services';
import { whenStill } from '../state/waits';
import { type DrawingFacts, logDrawingComplete } from './drawingAnalytics';
import { payForDrawing } from './payForDrawing';

/** What a drawing for a group costs, earns and leaves behind, once it hangs. Returns the experience it brought. */
export function settleGroupDrawing(
  place: EventProperties,
  drawing: GroupDrawing,
  facts: DrawingFacts,
): ProgressResult | undefined {
  const { word } = drawing.meta;
  payForDrawing(facts);
  // At once: the game may be closed now.
  service(WordChoiceService).recordDrawnWord(word, facts.drawingNumber);
  void whenStill().then(() => logDrawingComplete(place, drawing, facts));
  return service(LevelProgressionService).addActionXp(actionOf('draw', word));
}
