import { AppPopup } from '../ui/overlays/AppPopup';
import { showPopup } from '../ui/overlays/showPopup';

export function askToTrashDrawing(onTrash: () => void): void {
  showPopup(
    <AppPopup
      title="Trash Drawing?"
      message="You won't be able to undo this move"
      image="popup_trash"
      height={220}
      buttonLabel="Trash It"
      onButton={onTrash}
      isHarmful
      secondaryLabel="Cancel"
    />,
  );
}
