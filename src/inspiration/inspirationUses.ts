import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { service } from '../registry/services';

const countKey = '_inspirationUsedDrawingCountKey';

/** Returns how many drawings with a traced picture the player has sent. */
export const inspirationUses = (): number => service(PreferenceStore).prefGetInt(countKey) ?? 0;

/** Called once when a drawing with a traced picture is sent. */
export function countInspirationUse(): void {
  void service(PreferenceStore).prefSetInt(countKey, inspirationUses() + 1);
}

/** Returns a tip for players who have started tracing but don't draw. */
export function tracingTip(uses: number): string {
  if (uses === 0) return 'Draw the outlines\nof the image';
  return uses % 5 === 0 ? 'Tip - Fill color before\ndrawing outline' : 'Start drawing on\nthe image';
}
