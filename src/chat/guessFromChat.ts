import { enterTurn } from '../services/turns/unfinishedTurn';
import { whileWaiting } from '../ui/loading/showWaiting';
import { showToast } from '../ui/overlays/toasts';

/** Opens a drawing that was tapped in a chat. `open` loads it and shows the page; `about` is as in `enterTurn`. */
export function guessFromChat(about: string, open: () => Promise<void>): void | Promise<void> {
  return enterTurn(about, async () => {
    try {
      await whileWaiting(open);
    } catch (error) {
      console.error('A drawing in the chat cannot be opened', error);
      showToast('The drawing could not be loaded. Please try again.');
    }
  });
}
