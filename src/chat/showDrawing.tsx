import { showPopup } from '../ui/overlays/showPopup';
import { useClose } from '../ui/overlays/useClose';
import { DrawingThumb } from './DrawingThumb';
import styles from './showDrawing.module.css';

/** A drawing of the chat, as large as the screen allows. */
export function showDrawing(drawingKey: string): void {
  showPopup(<LargeDrawing drawingKey={drawingKey} />);
}

function LargeDrawing({ drawingKey }: { readonly drawingKey: string }) {
  const close = useClose();
  return (
    <button type="button" className={styles.page} aria-label="Close the drawing" onClick={() => close()}>
      <span className={styles.frame}>
        <DrawingThumb drawingKey={drawingKey} label="Drawing" />
      </span>
    </button>
  );
}
