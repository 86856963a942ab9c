import { useRef } from 'react';
import { picture } from '../ui/pictures/picture';
import type { Size } from '../ui/units';
import type { DrawingBoard } from './DrawingBoard';
import { DrawingBoardView } from './DrawingBoardView';
import styles from './ReplayBoardView.module.css';
import { usePaintOn } from './usePaintOn';

interface ReplayBoardViewProps extends Size {
  readonly board: DrawingBoard;
  /** Shows a hand that follows the line. */
  readonly showHand?: boolean;
  readonly background?: string;
}

/** Shows the replay of a drawing, by default on white paper. */
export function ReplayBoardView({
  board,
  width,
  height,
  showHand,
  background = '#fff',
}: ReplayBoardViewProps) {
  return (
    <div className={styles.paper} style={{ width, height, background }}>
      <DrawingBoardView board={board} width={width} height={height} />
      {showHand && <DrawingHand board={board} width={width} />}
    </div>
  );
}

/** A hand with its fingertip on the last point of the growing stroke. Hidden between strokes. */
function DrawingHand({ board, width }: { readonly board: DrawingBoard; readonly width: number }) {
  const hand = useRef<HTMLImageElement>(null);
  usePaintOn(board.currentStrokeChanged, () => {
    const tip = board.currentStroke.points.at(-1);
    const scale = width / board.targetSize.width;
    if (!hand.current) return;
    hand.current.style.opacity = tip ? '1' : '0';
    if (tip) hand.current.style.translate = `${tip.x * scale}px ${tip.y * scale}px`;
  });
  return <img ref={hand} src={picture('ftue_hand')} alt="" className={styles.hand} />;
}
