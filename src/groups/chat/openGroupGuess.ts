import { guessFromChat } from '../../chat/guessFromChat';
import type { Group } from '../../records/groups/Group';
import { openGroupGuessingScreen } from '../../services/groups/openGroupGuessingScreen';

/** Opens a drawing from the chat to guess it. */
export const openGroupGuess = (group: Group, drawingKey: string): void | Promise<void> =>
  guessFromChat(drawingKey, async () => {
    if (!(await openGroupGuessingScreen(group, drawingKey)))
      throw new Error(`There is no drawing ${drawingKey}`);
  });
