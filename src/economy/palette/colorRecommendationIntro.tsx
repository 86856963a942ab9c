import { InventoryService } from '../../registry/contracts/InventoryService';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { service } from '../../registry/services';
import type { Target } from '../../ui/motion/play';
import type { Overlay } from '../../ui/overlays/overlays';
import { showPopup } from '../../ui/overlays/showPopup';
import { ColorRecommendationIntroPopup } from './ColorRecommendationIntroPopup';
import { paletteRows } from './mergePaletteEntries';

const shownKey = '_color_recommendation_ftue_shown';

/** True until the player has seen the introduction. */
export const isColorRecommendationIntroDue = (): boolean =>
  service(PreferenceStore).prefGetBool(shownKey) !== true;

export function showColorRecommendationIntro(recommendedColors: Iterable<number>, palette: Target): Overlay {
  void service(PreferenceStore).prefSetBool(shownKey, true);
  const rows = paletteRows([...recommendedColors], service(InventoryService).inventory.colors);
  return showPopup(<ColorRecommendationIntroPopup rows={rows} palette={palette} />);
}
