import { afterEach, describe, expect, it, vi } from 'vitest';
import { pickIndex, pickOne, seededRandom, shuffled } from '../../random';
import { boostNames } from '../../records/boosts';
import type { GuessCommand, GuessMove } from '../../records/GuessCommand';
import { packGuessLog, unpackGuessLog } from '../../records/guessLog';
import { GuessPlay } from '../GuessPlay';
import { applyGuessCommand } from './applyGuessCommand';
import { BoardStage } from './BoardStage';
import { boostEffects } from './boostEffects';
import { bombTargets, hasLettersToRemove, revealHintLetter, revealLetterAt } from './boostSteps';
import {
  type BoardStep,
  currentAnswer,
  isBoardFilledWrong,
  isBoardSolved,
  moveTileIfChanged,
  newTileBoard,
  placeTileInFirstSlot,
  recallAllTiles,
  removeBoardTiles,
  restoreTileBoard,
  returnTileToPool,
  shuffleTiles,
  type TileBoard,
  tileAt,
} from './TileBoard';

afterEach(() => {
  vi.restoreAllMocks();
});

const letters = (places: TileBoard['pool']) => places.map((tile) => tile?.letter ?? '.').join('');
const board = (word: string, tileSet: string) => restoreTileBoard(word, tileSet);

function play(start: TileBoard, ...poolIndexes: number[]): TileBoard {
  return poolIndexes.reduce((current, index) => placeTileInFirstSlot(current, index)!.board, start);
}

describe('The frozen shuffle', () => {
  it('gives the orders that stored replays rely on', () => {
    const order = (seed: number, count = 12) =>
      shuffled([...Array(count).keys()], seededRandom(seed)).join(' ');
    expect([order(0), order(42), order(99), order(7, 15)]).toEqual([
      '5 11 3 10 9 7 2 0 8 6 1 4',
      '8 2 11 6 3 4 10 9 1 0 7 5',
      '4 3 5 9 10 1 0 11 6 2 7 8',
      '12 3 8 6 1 2 11 14 0 7 13 4 9 5 10',
    ]);
    expect(letters(shuffleTiles(board('CAT', 'ABCDEFGHIJKL'), 42).board.pool)).toBe('BAIEDHLFCKJG');
  });
});

describe('A new board', () => {
  it.each([
    ['HOUSE', 12],
    ['PENCILSHARPE', 12],
    ['ROLLERCOASTERS!', 15],
    ['ice tea', 12],
  ])('%s has %i tiles, its own letters among them', (word, count) => {
    const fresh = newTileBoard(word);
    expect(fresh.pool).toHaveLength(count);
    expect(fresh.slots).toHaveLength(word.length);
    const left = [...fresh.tileSet];
    for (const letter of word.toUpperCase())
      left.splice(left.indexOf(letter), left.includes(letter) ? 1 : 99);
    expect(left).toHaveLength(count - word.length);
    expect(restoreTileBoard(word, fresh.tileSet)).toEqual(fresh);
  });
});

describe('Moving tiles', () => {
  it('returns a tile to its home place, or to the first free one if that is taken', () => {
    const placed = play(board('CAT', 'XYZCATQQQQQQ'), 3, 4);
    expect(currentAnswer(placed)).toBe('CA');
    const moved = moveTileIfChanged(placed, 3 + 0, 3 + 3)!.board;
    expect(letters(moved.pool)).toBe('.YZX.TQQQQQQ');
    expect(returnTileToPool(moved, 0)).toMatchObject({ poolIndex: 0 });
    expect(returnTileToPool(moved, 1)).toMatchObject({ poolIndex: 4 });
  });

  it('recognises a solved word whatever its case, and then refuses every move', () => {
    const solved = play(board('cat', 'CATQQQQQQQQQ'), 0, 1, 2);
    expect(isBoardSolved(solved)).toBe(true);
    expect(isBoardFilledWrong(solved)).toBe(false);
    const refused = [
      moveTileIfChanged(solved, 0, 1),
      returnTileToPool(solved, 0),
      recallAllTiles(solved),
      placeTileInFirstSlot(solved, 3),
      revealHintLetter(solved),
      revealLetterAt(solved, 0),
    ];
    expect(refused.every((step) => step === undefined)).toBe(true);
    expect(isBoardFilledWrong(play(board('CAT', 'ACTQQQQQQQQQ'), 0, 1, 2))).toBe(true);
  });

  it('refuses places that the board does not have', () => {
    const fresh = board('CAT', 'CATQQQQQQQQQ');
    expect([moveTileIfChanged(fresh, 0, 99), moveTileIfChanged(fresh, -1, 2)]).toEqual([
      undefined,
      undefined,
    ]);
    expect([placeTileInFirstSlot(fresh, 40), returnTileToPool(fresh, 7)]).toEqual([undefined, undefined]);
  });
});

describe('Boosts', () => {
  it('hint an empty slot first, then a wrong one, then lock a right one', () => {
    const half = play(board('CAT', 'TACQQQQQQQQQ'), 0, 1);
    for (let game = 0; game < 20; game += 1) expect(revealHintLetter(half)!.move.slot).toBe(2);
    const wrong = play(board('CAT', 'CAQTQQQQQQQQ'), 0, 1, 2);
    const hinted = revealHintLetter(wrong)!;
    expect(hinted.move.slot).toBe(2);
    expect(isBoardSolved(hinted.board)).toBe(true);
    expect(hinted.board.pool[2]?.letter).toBe('Q');
    const partly = play(board('CAT', 'CATQQQQQQQQQ'), 0, 1);
    const locked = revealLetterAt(partly, 0)!.board;
    expect(locked.slots[0]).toMatchObject({ letter: 'C', state: 'revealed' });
    expect(revealLetterAt(locked, 0)).toBeUndefined();
    expect(returnTileToPool(locked, 0)).toBeUndefined();
  });

  it('bomb four letters, then one at a time, never a needed one', () => {
    let current = play(newTileBoard('TEETH'), 0, 1);
    const removed: number[] = [];
    while (hasLettersToRemove(current)) {
      const targets = bombTargets(current);
      removed.push(targets.length);
      current = removeBoardTiles(current, targets).board;
    }
    expect(removed).toEqual([4, 1, 1, 1]);
    const left = [...current.slots, ...current.pool].flatMap((tile) => tile?.letter ?? []);
    expect(left.sort().join('')).toBe('EEHTT');
    expect(bombTargets(newTileBoard('PENCILSHARPE'))).toEqual([]);
  });

  it('are paid for only if they have an effect, and explode only if they remove letters', () => {
    const pay = vi.fn(() => true);
    const play = new GuessPlay({ dkey: '', pid: '', gid: '', cid: '', word: 'PENCILSHARPE' });
    expect(play.applyBoost('bomb', pay)).toBe(false);
    for (let taps = 0; taps < 2; taps += 1) play.applyBoost('bullseye', pay, 3);
    expect(pay).toHaveBeenCalledTimes(1);
    for (const _ of 'PENCILSHARPE') play.placeLetter(play.stage.board.pool.findIndex(Boolean));
    play.shuffle();
    expect([play.stage.board.pool.some(Boolean), play.stage.blasts]).toEqual([false, 0]);
    const stage = new BoardStage(newTileBoard('CAT'));
    stage.apply(boostEffects.bomb.use(stage.board)?.step);
    expect(stage.blasts).toBe(1);
    stage.close();
  });

  it('replay older logs, which name tiles by their home places', () => {
    const placed = play(board('CAT', 'XCATQQQQQQQQ'), 0, 2);
    const bulb = applyGuessCommand(placed, { type: 'useBulb', ctime: 0, index: 2, tile: 3 })!.board;
    const bullseye = applyGuessCommand(bulb, { type: 'useBullseye', ctime: 0, index: 0, tile: 1 })!.board;
    expect(isBoardSolved(bullseye)).toBe(true);
    const bombed = applyGuessCommand(placed, { type: 'useBomb', ctime: 0, indexes: [0, 5] })!.board;
    expect([letters(bombed.slots), letters(bombed.pool)]).toEqual(['.A.', '.C.TQ.QQQQQQ']);
    const order = applyGuessCommand(placed, { type: 'shuffle', ctime: 0, order: [9, 4, 1] })!.board;
    expect(letters(order.pool)).toBe('.Q.TCQQQQQQQ');
  });
});

/** Makes a random move. Returns what the log would hold. */
function randomMove(
  current: TileBoard,
  random: () => number,
): { move: GuessMove; step: BoardStep } | undefined {
  const slot = pickIndex(random, current.slots.length);
  const position = () => pickIndex(random, current.slots.length + current.pool.length);
  const of = (move: GuessMove, step: BoardStep | undefined) => step && { move, step };
  switch (pickIndex(random, 12)) {
    case 0: {
      const seed = pickIndex(random, 100);
      return of({ type: 'shuffleV2', seed }, shuffleTiles(current, seed));
    }
    case 1:
      return of({ type: 'recall' }, recallAllTiles(current));
    case 2:
      return of({ type: 'recallLetter', index: slot }, returnTileToPool(current, slot));
    case 3:
    case 4:
    case 5:
      return boostEffects[pickOne(random, boostNames)!].use(current, slot);
    case 6:
    case 7: {
      const [tileIndexA, tileIndexB] = [position(), position()];
      const isLocked = [tileIndexA, tileIndexB].some((at) => tileAt(current, at)?.state === 'revealed');
      return isLocked
        ? undefined
        : of(
            { type: 'swapTiles', tileIndexA, tileIndexB },
            moveTileIfChanged(current, tileIndexA, tileIndexB),
          );
    }
    default: {
      const index = pickIndex(random, current.pool.length);
      return of({ type: 'guessLetter', index }, placeTileInFirstSlot(current, index));
    }
  }
}

it('replays thousands of random games to the same board after every move', () => {
  const words = ['OX', 'CACTUS', 'BANANA', 'UMBRELLA', 'PENCILSHARPE', 'ROLLERCOASTERRIDE'];
  for (let game = 0; game < 3000; game += 1) {
    const random = seededRandom(game);
    vi.spyOn(Math, 'random').mockImplementation(random);
    const word = words[game % words.length]!;
    let current = newTileBoard(word, random);
    const start = current;
    const boards: TileBoard[] = [];
    const commands: GuessCommand[] = [];
    for (let turn = 0; turn < 60 && !isBoardSolved(current); turn += 1) {
      const played = randomMove(current, random);
      if (!played) continue;
      current = played.step.board;
      boards.push(current);
      commands.push({ ...played.move, ctime: pickIndex(random, 3000) });
    }
    let replayed = restoreTileBoard(word, start.tileSet);
    for (const [index, command] of unpackGuessLog(packGuessLog(commands)).entries()) {
      replayed = applyGuessCommand(replayed, command)?.board ?? replayed;
      if (JSON.stringify(replayed) !== JSON.stringify(boards[index])) {
        expect(replayed, `game ${game}, move ${index}: ${JSON.stringify(command)}`).toEqual(boards[index]);
      }
    }
    const tiles = [...current.slots, ...current.pool].filter(Boolean).length;
    expect(tiles).toBeLessThanOrEqual(current.pool.length);
  }
});
