import type { Random } from '../../random';
import { chooseHintSlot, type HintChoice, type RevealStep, revealFrom, revealLetterAt } from './boostSteps';
import { type BoardStep, isBoardSolved, removeBoardTiles, type TileBoard } from './TileBoard';

/**
 * Older logs name tiles by their home places, not by their current positions. These operations are only for replaying
 * such logs.
 */

export function revealHintLetterV1(
  board: TileBoard,
  random: Random,
  { slot, source }: HintChoice,
): RevealStep | undefined {
  if (isBoardSolved(board)) return undefined;
  if (slot !== undefined && source !== undefined) return revealLetterAtV1(board, slot, random, source);
  const chosen = chooseHintSlot(board, random, slot);
  return chosen === undefined ? undefined : revealLetterAt(board, chosen, random);
}

export function revealLetterAtV1(
  board: TileBoard,
  slot: number,
  random: Random,
  home?: number,
): RevealStep | undefined {
  if (home === undefined) return revealLetterAt(board, slot, random);
  return revealFrom(board, slot, (cleared) => positionOfHome(cleared, home));
}

export function removeTilesV1(board: TileBoard, homes: readonly number[]): BoardStep {
  return removeBoardTiles(
    board,
    homes.map((home) => positionOfHome(board, home)).filter((position) => position !== undefined),
  );
}

function positionOfHome(board: TileBoard, home: number): number | undefined {
  if (board.pool[home]) return board.slots.length + home;
  const slot = board.slots.findIndex((tile) => tile?.homeIndex === home);
  return slot < 0 ? undefined : slot;
}
