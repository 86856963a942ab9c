import type { Group } from '../../records/groups/Group';
import { GroupGallery } from '../../registry/contracts/GroupGallery';
import { GroupPlayService } from '../../registry/contracts/GroupPlayService';
import { service } from '../../registry/services';
import { appNavigator } from '../../ui/navigation/Navigator';

/**
 * Opens a drawing to guess it, unless the player has gone elsewhere meanwhile. Other canvases that they have won are free
 * for others again. Returns false if there is no such drawing or it can't be loaded.
 */
export async function openGroupGuessingScreen(group: Group, drawingKey: string): Promise<boolean> {
  const isHere = appNavigator.noteTop();
  const drawing = await service(GroupGallery)
    .fetchGroupDrawing(drawingKey)
    .catch((error) => {
      console.error('A drawing cannot be opened', error);
      return undefined;
    });
  if (!isHere()) return true;
  if (!drawing) return false;
  void service(GroupPlayService).giveUpOtherClaimedSlots(group.id, drawing.slotId);
  void appNavigator.push('/groupGuessingScreen', [group, drawing]);
  return true;
}
