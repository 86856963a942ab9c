import { ConfirmPopup } from '../ui/overlays/ConfirmPopup';
import { showPopup } from '../ui/overlays/showPopup';
import { picture } from '../ui/pictures/picture';
import styles from './dialogs.module.css';

/** Leaving the board loses what is on it. */
export function askToQuitDrawing(onQuit: () => void): void {
  showPopup(
    <ConfirmPopup
      title="Are you sure?"
      message="You will lose your drawing if you quit now"
      picture={<SadPencilPicture />}
      cancelLabel="Quit"
      onCancel={onQuit}
      confirmLabel="Play On"
    />,
  );
}

function SadPencilPicture() {
  return (
    <div className={styles.sadPencil}>
      <img src={picture('board')} alt="" />
      <img src={picture('sad_pencil')} alt="" />
    </div>
  );
}
