import { useRef } from 'react';
import { picture } from '../ui/pictures/picture';
import type { Size } from '../ui/units';
import type { DrawingBoard } from './DrawingBoard';
import { DrawingBoardView } from './DrawingBoardView';
import styles from './ReplayBoardView.module.css';
import { usePaintOn } from './usePaintOn';

interface ReplayBoardViewProps extends Size {
  readonly board: DrawingBoard;
  /** A hand draws along. */
  readonly showHand?: boolean;
  readonly background?: string;
}

/** A drawing that draws itself again, on white paper unless told otherwise. */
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

/** Its finger stands on the last point of the stroke being drawn; between strokes it is away. */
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
