import { useEffect, useRef } from 'react';
import { delayed } from '../../state/waits';
import type { BoardStage } from './BoardStage';
import { currentAnswer, isBoardFilledWrong, isBoardSolved, type TileBoard } from './TileBoard';

/**
 * Milliseconds. Updating at once would make the move's animation stutter, and the next move often replaces the text.
 */
const pause = 400;

/** The answer row as text, for screen readers. */
export function AnswerStatus({ stage }: { readonly stage: BoardStage }) {
  const status = useRef<HTMLParagraphElement>(null);
  useEffect(() => {
    let cancel = () => {};
    const tell = () => {
      cancel();
      cancel = delayed(pause, () => {
        if (status.current) status.current.textContent = answerInWords(stage.board);
      });
    };
    tell();
    const leave = stage.watchBoard(tell);
    return () => {
      leave();
      cancel();
    };
  }, [stage]);
  return <p ref={status} role="status" data-only-heard />;
}

function answerInWords(board: TileBoard): string {
  if (isBoardSolved(board)) return `${currentAnswer(board)} is right`;
  if (isBoardFilledWrong(board)) return `${currentAnswer(board)} is wrong`;
  const letters = board.slots.map((tile) => tile?.letter ?? 'blank');
  return `${letters.length} letters: ${letters.join(', ')}`;
}
