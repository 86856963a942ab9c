import { guessFromChat } from '../../chat/guessFromChat';
import type { Group } from '../../records/groups/Group';
import { GroupGallery } from '../../registry/contracts/GroupGallery';
import { service } from '../../registry/services';
import { appNavigator } from '../../ui/navigation/Navigator';

/** Opens a drawing from the chat to guess it. */
export const openGroupGuess = (group: Group, drawingKey: string): void | Promise<void> =>
  guessFromChat(drawingKey, async () => {
    const isHere = appNavigator.noteTop();
    const drawing = await service(GroupGallery).fetchGroupDrawing(drawingKey);
    if (!drawing) throw new Error(`There is no drawing ${drawingKey}`);
    if (isHere()) void appNavigator.push('/groupGuessingScreen', [group, drawing]);
  });
