import { InventoryService } from '../../registry/contracts/InventoryService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { service } from '../../registry/services';
import type { Target } from '../../ui/motion/play';
import type { Overlay } from '../../ui/overlays/overlays';
import { showPopup } from '../../ui/overlays/showPopup';
import { ColorRecommendationIntroPopup } from './ColorRecommendationIntroPopup';
import { paletteRows } from './mergePaletteEntries';

const shownKey = '_color_recommendation_ftue_shown';
const drawingsBefore = 17;

/** True once for players who have made some drawings. Called when a drawing starts. */
export function isColorRecommendationIntroDue(): boolean {
  const drawings = service(OwnPlayer).currentPlayer.user.stats?.drawings ?? 0;
  return drawings >= drawingsBefore && service(PreferenceStore).prefGetBool(shownKey) !== true;
}

export function showColorRecommendationIntro(recommendedColors: Iterable<number>, palette: Target): Overlay {
  void service(PreferenceStore).prefSetBool(shownKey, true);
  const rows = paletteRows([...recommendedColors], service(InventoryService).inventory.colors);
  return showPopup(<ColorRecommendationIntroPopup rows={rows} palette={palette} />);
}
