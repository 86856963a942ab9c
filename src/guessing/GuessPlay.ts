import type { GuessMove } from '../records/GuessCommand';
import { type GuessTurn, newGuessRecord } from '../records/GuessRecord';
import { pickIndex } from '../words/random';
import { BoardStage } from './board/BoardStage';
import { bombTargets, type RevealStep, revealHintLetter, revealLetterAt } from './board/powerUps';
import {
  type BoardStep,
  isBoardSolved,
  moveTileIfChanged,
  newTileBoard,
  placeTileInFirstSlot,
  recallAllTiles,
  removeBoardTiles,
  returnTileToPool,
  shuffleTiles,
} from './board/TileBoard';
import { GuessLogRecorder } from './GuessLogRecorder';

/** Answers whether the player has paid. */
export type Pay = () => boolean;

/**
 * One player's guess of a word: every move changes the board and goes into the log, or does neither.
 * Moves answer whether something moved. A power-up is paid for only when it has something to do.
 */
export class GuessPlay {
  readonly stage: BoardStage;
  readonly recorder: GuessLogRecorder;

  constructor(turn: Omit<GuessTurn, 'tileSet'>) {
    const board = newTileBoard(turn.word);
    this.stage = new BoardStage(board);
    this.recorder = new GuessLogRecorder(newGuessRecord({ ...turn, tileSet: board.tileSet }));
  }

  get isSolved(): boolean {
    return isBoardSolved(this.board);
  }

  placeLetter(index: number): boolean {
    return this.make(placeTileInFirstSlot(this.board, index), { type: 'guessLetter', index });
  }

  recallLetter(index: number): boolean {
    return this.make(returnTileToPool(this.board, index), { type: 'recallLetter', index });
  }

  swapTiles(tileIndexA: number, tileIndexB: number): boolean {
    const step = moveTileIfChanged(this.board, tileIndexA, tileIndexB);
    return this.make(step, { type: 'swapTiles', tileIndexA, tileIndexB });
  }

  recallAll(): boolean {
    return this.make(recallAllTiles(this.board), { type: 'recall' });
  }

  shuffle(): boolean {
    if (this.isSolved) return false;
    const seed = pickIndex(Math.random, 100);
    return this.make(shuffleTiles(this.board, seed), { type: 'shuffleV2', seed });
  }

  useHint(pay: Pay): boolean {
    const step = revealHintLetter(this.board);
    return step !== undefined && pay() && this.reveal('useBulbV2', step);
  }

  revealAt(slot: number): boolean {
    const step = revealLetterAt(this.board, slot);
    return step !== undefined && this.reveal('useBullseyeV2', step);
  }

  useBomb(pay: Pay): boolean {
    const indexes = this.isSolved ? [] : bombTargets(this.board);
    if (indexes.length === 0 || !pay()) return false;
    return this.make(removeBoardTiles(this.board, indexes), { type: 'useBombV2', indexes });
  }

  close(): void {
    this.stage.close();
  }

  private get board() {
    return this.stage.board;
  }

  private reveal(type: 'useBulbV2' | 'useBullseyeV2', step: RevealStep): boolean {
    return this.make(step, { type, index: step.move.slot, tile: step.move.source });
  }

  private make(step: BoardStep | undefined, move: GuessMove): boolean {
    if (!step) return false;
    this.stage.apply(step);
    this.recorder.recordMove(move);
    return true;
  }
}
