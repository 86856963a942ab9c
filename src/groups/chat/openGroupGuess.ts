import type { Group } from '../../records/groups/Group';
import { GroupGallery } from '../../registry/contracts/GroupGallery';
import { service } from '../../registry/services';
import { enterTurn } from '../../services/turns/unfinishedTurn';
import { showWaiting } from '../../ui/loading/showWaiting';
import { appNavigator } from '../../ui/navigation/Navigator';
import { showToast } from '../../ui/overlays/toasts';

/** Opens a drawing from the chat to guess it. */
export function openGroupGuess(group: Group, drawingKey: string): void | Promise<void> {
  return enterTurn(drawingKey, () => loadGuess(group, drawingKey));
}

async function loadGuess(group: Group, drawingKey: string): Promise<void> {
  const waiting = showWaiting();
  try {
    const drawing = await service(GroupGallery).fetchGroupDrawing(drawingKey);
    if (!drawing) throw new Error('There is no such drawing');
    void appNavigator.push('/groupGuessingScreen', [group, drawing]);
  } catch (error) {
    console.error(`Drawing ${drawingKey} cannot be opened`, error);
    showToast('The drawing could not be loaded. Please try again.');
  } finally {
    waiting.close();
  }
}
