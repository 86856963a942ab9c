import type { DrawRoundView } from '../drawing/DrawRound';
import { ConfirmPopup } from '../ui/overlays/ConfirmPopup';
import { showPopup } from '../ui/overlays/showPopup';
import { picture } from '../ui/pictures/picture';
import styles from './dialogs.module.css';

/** There is something to lose. */
const openStates: ReadonlySet<string> = new Set(['start', 'showInkConsumableFtue', 'saveFailed']);

/** Leaving the board loses what is on it, until that is sent. Answers whether the player is asked. */
export function askToQuitDrawing(
  { state, changes }: Pick<DrawRoundView, 'state' | 'changes'>,
  onQuit: () => void,
): boolean {
  if (!openStates.has(state.type)) return false;
  const question = showPopup(
    <ConfirmPopup
      title="Are you sure?"
      message="You will lose your drawing if you quit now"
      picture={<SadPencilPicture />}
      cancelLabel="Quit"
      onCancel={onQuit}
      confirmLabel="Play On"
    />,
  );
  // SEND may have been tapped in the same moment.
  const following = changes.subscribe(({ type }) => openStates.has(type) || question.close());
  void question.closed.then(() => following.unsubscribe());
  return true;
}

function SadPencilPicture() {
  return (
    <div className={styles.sadPencil}>
      <img src={picture('board')} alt="" />
      <img src={picture('sad_pencil')} alt="" />
    </div>
  );
}
