import { pickIndex } from '../random';
import type { Boost } from '../records/boosts';
import type { GuessMove } from '../records/GuessCommand';
import { type GuessRecord, type GuessTurn, newGuessRecord } from '../records/GuessRecord';
import { applyGuessCommand } from './board/applyGuessCommand';
import { BoardStage } from './board/BoardStage';
import { boostEffects } from './board/boostEffects';
import {
  type BoardStep,
  isBoardSolved,
  moveTileIfChanged,
  newTileBoard,
  placeTileInFirstSlot,
  recallAllTiles,
  restoreTileBoard,
  returnTileToPool,
  shuffleTiles,
  type TileBoard,
} from './board/TileBoard';
import { GuessLogRecorder } from './GuessLogRecorder';

/** Returns true if the player has paid. */
export type Pay = () => boolean;

export type BegunGuess = Pick<GuessRecord, 'tileSet' | 'commands'>;

/** Saves an unfinished guess, so that the player can continue it later. */
export interface GuessDraft {
  read(): BegunGuess | undefined;
  /** Called after each move. */
  save(guess: BegunGuess): void;
  remove(): void;
}

/**
 * Rebuilds the board of a saved guess from its log. The artist's replay does that too, so both see the same board.
 */
function boardOf(word: string, begun: BegunGuess | undefined): TileBoard {
  if (!begun) return newTileBoard(word);
  const first = restoreTileBoard(word, begun.tileSet);
  return begun.commands.reduce((board, move) => applyGuessCommand(board, move)?.board ?? board, first);
}

/**
 * A player's guess of a word. Every move changes the board and is logged, or does neither. Moves return true if
 * something has changed. A boost is paid for only if it has an effect.
 */
export class GuessPlay {
  readonly stage: BoardStage;
  readonly recorder: GuessLogRecorder;

  constructor(
    turn: Omit<GuessTurn, 'tileSet'>,
    private readonly draft?: GuessDraft,
  ) {
    const begun = draft?.read();
    const board = boardOf(turn.word, begun);
    this.stage = new BoardStage(board);
    const record = newGuessRecord({ ...turn, tileSet: board.tileSet });
    this.recorder = new GuessLogRecorder({ ...record, commands: [...(begun?.commands ?? [])] });
  }

  /** Logs the start, unless this continues a saved guess. */
  start(): void {
    if (this.recorder.record.commands.length === 0) this.record({ type: 'start' });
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

  applyBoost(boost: Boost, pay: Pay, slot?: number): boolean {
    const use = boostEffects[boost].use(this.board, slot);
    return use !== undefined && pay() && this.make(use.step, use.move);
  }

  /** Reveals a letter without payment. */
  revealAt(slot: number): boolean {
    return this.applyBoost('bullseye', () => true, slot);
  }

  close(): void {
    this.stage.close();
  }

  private get board() {
    return this.stage.board;
  }

  private make(step: BoardStep | undefined, move: GuessMove): boolean {
    if (!step) return false;
    this.stage.apply(step);
    this.record(move);
    return true;
  }

  private record(move: GuessMove): void {
    this.recorder.recordMove(move);
    this.draft?.save(this.recorder.record);
  }
}
