import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { service } from '../registry/services';

const countKey = '_inspirationUsedDrawingCountKey';

/** Drawings sent so far that hold something traced. */
export const inspirationUses = (): number => service(PreferenceStore).prefGetInt(countKey) ?? 0;

/** Once for each such drawing, when it is sent. */
export function countInspirationUse(): void {
  void service(PreferenceStore).prefSetInt(countKey, inspirationUses() + 1);
}

/** Helps those who have begun to trace and hesitate. */
export function tracingTip(uses: number): string {
  if (uses === 0) return 'Draw the outlines\nof the image';
  return uses % 5 === 0 ? 'Tip - Fill color before\ndrawing outline' : 'Start drawing on\nthe image';
}
