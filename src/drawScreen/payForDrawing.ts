import { countInspirationUse } from '../inspiration/inspirationUses';
import { InventoryService } from '../registry/contracts/InventoryService';
import { service } from '../registry/services';
import type { DrawingFacts } from './drawingAnalytics';

/** Takes the used colours from the inventory and counts the use of a reference image. */
export function payForDrawing({ inspirationUsed, usedColors }: DrawingFacts): void {
  if (inspirationUsed) countInspirationUse();
  if (usedColors.length > 0) service(InventoryService).consumeDrawingColors(usedColors);
}
