import { applyGuessCommand } from '../../src/guessing/board/applyGuessCommand';
import { bombTargets } from '../../src/guessing/board/boostSteps';
import { fitsBoard, isBoardSolved, newTileBoard } from '../../src/guessing/board/TileBoard';
import { pickOne, type Random } from '../../src/random';
import type { GuessCommand, GuessMove } from '../../src/records/GuessCommand';

export interface RobotGuess {
  readonly tileSet: string;
  readonly commands: GuessCommand[];
  readonly guessed: boolean;
}

const bombChance = 0.2;
const slipChance = 0.25;
export const giveUpChance = 0.08;

/**
 * Guesses a word with real moves on a board: mostly right, sometimes with a mistake or a bomb, and rarely giving up.
 * `lookingTime` is how many milliseconds of the drawing the robot watches first. New players' drawings are always
 * guessed.
 */
export function makeRobotGuess(
  word: string,
  lookingTime: number,
  random: Random,
  isForNewcomer = false,
): RobotGuess {
  if (!fitsBoard(word)) {
    const commands: GuessCommand[] = [
      { type: 'start', ctime: lookingTime },
      { type: 'giveUp', ctime: 5000 },
    ];
    return { tileSet: '', commands, guessed: false };
  }
  let board = newTileBoard(word, random);
  const { tileSet } = board;
  const commands: GuessCommand[] = [];
  const play = (move: GuessMove, least: number, most: number) => {
    const command = { ...move, ctime: Math.round(least + random() * (most - least)) } as GuessCommand;
    commands.push(command);
    board = applyGuessCommand(board, command, random)?.board ?? board;
  };
  const placeOf = (letter: string) => board.pool.findIndex((tile) => tile?.letter === letter);

  play({ type: 'start' }, lookingTime, lookingTime * 1.4);
  const gaveUp = random() < giveUpChance && !isForNewcomer;
  const letters = [...word.toUpperCase()];
  if (random() < bombChance) play({ type: 'useBombV2', indexes: bombTargets(board, random) }, 4000, 7000);
  if (gaveUp || random() < slipChance) {
    const first = pickOne(
      random,
      [...board.pool.keys()].filter((place) => board.pool[place]),
    );
    play({ type: 'guessLetter', index: first ?? 0 }, 3000, 6000);
    play({ type: 'recallLetter', index: 0 }, 900, 2000);
  }
  if (gaveUp) {
    play({ type: 'giveUp' }, 5000, 9000);
    return { tileSet, commands, guessed: false };
  }
  for (const [at, letter] of letters.entries()) {
    play({ type: 'guessLetter', index: placeOf(letter) }, at ? 350 : 2500, at ? 900 : 5000);
  }
  if (!isBoardSolved(board)) throw new Error(`The board of ${word} stays unsolved`);
  play({ type: 'success' }, 50, 100);
  return { tileSet, commands, guessed: true };
}
