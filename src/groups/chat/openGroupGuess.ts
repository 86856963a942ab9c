import type { Group } from '../../records/groups/Group';
import { GroupGallery } from '../../registry/contracts/GroupGallery';
import { service } from '../../registry/services';
import { showWaiting } from '../../ui/loading/showWaiting';
import { appNavigator, type RouteName } from '../../ui/navigation/Navigator';
import { showToast } from '../../ui/overlays/toasts';

/** Who came to the chat from a turn goes back to it first. */
const turns: readonly RouteName[] = ['/groupGuessingScreen', '/groupDrawingScreen', '/groupWordSelection'];

/** From the chat to a drawing that the player can guess. */
export async function openGroupGuess(group: Group, drawingKey: string): Promise<void> {
  const turn = turns.find((name) => appNavigator.names.includes(name));
  if (turn) {
    appNavigator.popUntil(({ name }) => name === turn);
    showToast('Finish this turn first.');
    return;
  }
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
