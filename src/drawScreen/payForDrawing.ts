import { countInspirationUse } from '../inspiration/inspirationUses';
import { InventoryService } from '../registry/contracts/InventoryService';
import { service } from '../registry/services';
import type { DrawingFacts } from './drawingAnalytics';

/** What a drawing uses up, once it is handed over. */
export function payForDrawing({ inspirationUsed, usedColors }: DrawingFacts): void {
  if (inspirationUsed) countInspirationUse();
  if (usedColors.length > 0) service(InventoryService).consumeDrawingColors(usedColors);
}
