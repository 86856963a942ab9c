import type { Boost } from '../../records/boosts';
import type { GuessMove } from '../../records/GuessCommand';
import {
  bombStrength,
  bombTargets,
  hasLettersToRemove,
  type RevealStep,
  revealHintLetter,
  revealLetterAt,
} from './boostSteps';
import { type BoardStep, isBoardSolved, removeBoardTiles, type TileBoard } from './TileBoard';

/** The change of the board and the logged move that repeats it in a replay. */
interface BoostUse {
  readonly step: BoardStep;
  readonly move: GuessMove;
}

interface BoostEffect {
  /** Returns undefined if the boost has no effect. */
  readonly use: (board: TileBoard, slot?: number) => BoostUse | undefined;
  /** True if the player chooses a slot first. */
  readonly asksForSlot?: boolean;
  /** Returns why the boost has no effect on this board. */
  readonly refusal?: (board: TileBoard) => string | undefined;
  /** Returns how many letters the boost would remove. */
  readonly removes?: (board: TileBoard) => number;
}

/** Effects of the boosts on the letters. */
export const boostEffects: Readonly<Record<Boost, BoostEffect>> = {
  hint: { use: (board) => reveal('useBulbV2', revealHintLetter(board)) },
  bullseye: {
    use: (board, slot = -1) => reveal('useBullseyeV2', revealLetterAt(board, slot)),
    asksForSlot: true,
  },
  bomb: {
    use: clearLetters,
    refusal: (board) => (hasLettersToRemove(board) ? undefined : 'No more letters to remove!'),
    removes: bombStrength,
  },
};

function reveal(type: 'useBulbV2' | 'useBullseyeV2', step: RevealStep | undefined): BoostUse | undefined {
  return step && { step, move: { type, index: step.move.slot, tile: step.move.source } };
}

function clearLetters(board: TileBoard): BoostUse | undefined {
  const indexes = isBoardSolved(board) ? [] : bombTargets(board);
  const step = indexes.length > 0 ? removeBoardTiles(board, indexes) : undefined;
  return step && { step, move: { type: 'useBombV2', indexes } };
}
