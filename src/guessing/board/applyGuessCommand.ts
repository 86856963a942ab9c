import type { Random } from '../../random';
import type { GuessCommand } from '../../records/GuessCommand';
import { revealHintLetter, revealLetterAt } from './boostSteps';
import { removeTilesV1, revealHintLetterV1, revealLetterAtV1 } from './legacyBoosts';
import {
  type BoardStep,
  exchangePoolPairs,
  moveTile,
  placeTileInFirstSlot,
  recallAllTiles,
  removeBoardTiles,
  returnTileToPool,
  shuffleTiles,
  type TileBoard,
} from './TileBoard';

/**
 * Repeats a recorded move. Returns undefined if it changes nothing or names places that the board doesn't have; the
 * replay then continues with the next move.
 */
export function applyGuessCommand(
  board: TileBoard,
  command: GuessCommand,
  random: Random = Math.random,
): BoardStep | undefined {
  switch (command.type) {
    case 'guessLetter':
      return placeTileInFirstSlot(board, command.index);
    case 'recallLetter':
      return returnTileToPool(board, command.index);
    case 'recall':
      return recallAllTiles(board);
    case 'swapTiles':
      return moveTile(board, command.tileIndexA, command.tileIndexB);
    case 'shuffleV2':
      return shuffleTiles(board, command.seed);
    case 'useBombV2':
      return removeBoardTiles(board, command.indexes ?? []);
    case 'useBulbV2':
      return revealHintLetter(board, random, { slot: command.index, source: command.tile });
    case 'useBullseyeV2':
      return revealLetterAt(board, command.index, random, command.tile);
    case 'shuffle':
      return exchangePoolPairs(board, command.order);
    case 'useBomb':
      return removeTilesV1(board, command.indexes ?? []);
    case 'useBulb':
      return revealHintLetterV1(board, random, { slot: known(command.index), source: known(command.tile) });
    case 'useBullseye':
      return revealLetterAtV1(board, command.index, random, known(command.tile));
    case 'unknown':
    case 'start':
    case 'success':
    case 'giveUp':
      return undefined;
    default:
      command satisfies never;
      return undefined;
  }
}

/** Logs of the tutorial's artist contain -1 if the board chooses the place itself. */
const known = (index: number): number | undefined => (index < 0 ? undefined : index);
