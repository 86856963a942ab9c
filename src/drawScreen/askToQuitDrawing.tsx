import type { DrawRoundView } from '../drawing/DrawRound';
import { ConfirmPopup } from '../ui/overlays/ConfirmPopup';
import { showPopup } from '../ui/overlays/showPopup';
import { picture } from '../ui/pictures/picture';
import styles from './dialogs.module.css';

type Round = Pick<DrawRoundView, 'state' | 'isOpen' | 'changes' | 'add'>;

/** True while there are unsent strokes that would be lost. */
export const isDrawingOpen = ({ state, isOpen }: Pick<Round, 'state' | 'isOpen'>): boolean =>
  isOpen || state.type === 'saveFailed';

/** Asks before the player leaves, since an unsent drawing is lost. */
export function askToQuitDrawing(round: Round, onQuit: () => void, onPlayOn?: () => void): void {
  if (!isDrawingOpen(round)) return;
  const question = showPopup(
    <ConfirmPopup
      title="Are you sure?"
      message="You will lose your drawing if you quit now"
      picture={<SadPencilPicture />}
      cancelLabel="Quit"
      onCancel={() => {
        round.add({ type: 'QuitDrawingEvent' });
        onQuit();
      }}
      confirmLabel="Play On"
      onConfirm={onPlayOn}
    />,
  );
  // Closes the question if SEND was tapped at the same moment.
  const following = round.changes.subscribe(() => isDrawingOpen(round) || question.close());
  void question.closed.then(() => following.unsubscribe());
}

export function SadPencilPicture() {
  return (
    <div className={styles.sadPencil}>
      <img src={picture('board')} alt="" />
      <img src={picture('sad_pencil')} alt="" />
    </div>
  );
}
