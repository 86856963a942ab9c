import { pickOne, type Random, shuffled } from '../../random';
import {
  type BoardStep,
  inTurn,
  isBoardSolved,
  moveTile,
  placed,
  returnTileToPool,
  type TileBoard,
  tileAt,
} from './TileBoard';

/** The slot that got its letter, and the position from which the letter came. */
interface TileMove {
  readonly slot: number;
  readonly source: number;
}

export type RevealStep = BoardStep & { readonly move: TileMove };

/** The recorded slot and source of a hint, so that a replay repeats exactly that hint. */
export interface HintChoice {
  readonly slot?: number;
  readonly source?: number;
}

/** Returns the position of the letter that belongs into `slot`. The slot is already empty on this board. */
export type SourceFinder = (board: TileBoard, slot: number) => number | undefined;

/** Puts the right letter into a random slot: an empty one if possible, otherwise a wrong one, otherwise any. */
export function revealHintLetter(
  board: TileBoard,
  random: Random = Math.random,
  { slot, source }: HintChoice = {},
): RevealStep | undefined {
  if (isBoardSolved(board)) return undefined;
  if (slot !== undefined && source !== undefined) return revealLetterAt(board, slot, random, source);
  const chosen = chooseHintSlot(board, random, slot);
  return chosen === undefined ? undefined : revealLetterAt(board, chosen, random);
}

export function chooseHintSlot(board: TileBoard, random: Random, preferred?: number): number | undefined {
  const slots = [...board.slots.keys()];
  const open = slots.filter((slot) => board.slots[slot]?.state !== 'revealed');
  if (preferred !== undefined) return open.includes(preferred) ? preferred : pickOne(random, open);
  const empty = open.filter((slot) => !board.slots[slot]);
  const wrong = open.filter(
    (slot) => board.slots[slot] && board.slots[slot]?.letter !== letterOf(board, slot),
  );
  return pickOne(random, [empty, wrong, open].find((choice) => choice.length > 0) ?? []);
}

/** Puts the right letter into this slot. A wrong letter there returns to the pool. */
export function revealLetterAt(
  board: TileBoard,
  slot: number,
  random: Random = Math.random,
  source?: number,
): RevealStep | undefined {
  return revealFrom(board, slot, (cleared) => source ?? findSourceForSlot(cleared, slot, random));
}

export function revealFrom(board: TileBoard, slot: number, findSource: SourceFinder): RevealStep | undefined {
  if (isBoardSolved(board) || !(slot in board.slots) || board.slots[slot]?.state === 'revealed')
    return undefined;
  const cleared = inTurn(board, [slot], returnTileToPool);
  const source = findSource(cleared.board, slot);
  const letter = source === undefined ? undefined : tileAt(cleared.board, source);
  if (source === undefined || !letter || letter.state === 'revealed') return undefined;
  const moved = moveTile(cleared.board, slot, source);
  const tile = moved?.board.slots[slot];
  if (!tile) return undefined;
  const locked = placed(moved.board, [
    { position: slot, tile: { ...tile, state: 'revealed' }, from: source },
  ]);
  const others = moved.changes.filter((change) => change.position !== slot);
  return {
    board: locked.board,
    changes: [...cleared.changes, ...others, ...locked.changes],
    move: { slot, source },
  };
}

/** Prefers a tile in the pool to one in another slot. */
function findSourceForSlot(board: TileBoard, slot: number, random: Random): number | undefined {
  const needed = letterOf(board, slot);
  const inPool = [...board.pool.keys()]
    .filter((place) => board.pool[place]?.letter === needed)
    .map((place) => board.slots.length + place);
  const inSlots = [...board.slots.keys()].filter((other) => {
    const tile = board.slots[other];
    return tile?.state === 'normal' && tile.letter === needed;
  });
  return pickOne(random, inPool.length > 0 ? inPool : inSlots);
}

const letterOf = (board: TileBoard, slot: number): string => ([...board.word][slot] ?? '').toUpperCase();

const countTiles = (board: TileBoard): number => [...board.pool, ...board.slots].filter(Boolean).length;

export function hasLettersToRemove(board: TileBoard): boolean {
  return countTiles(board) > board.slots.length;
}

/** Returns how many letters the next bomb removes: four on a full board, later one. */
export function bombStrength(board: TileBoard): number {
  const count = countTiles(board);
  return Math.max(0, Math.min(count - board.slots.length, count === board.pool.length ? 4 : 1));
}

/** Returns the positions that a bomb clears. Never removes letters that the word needs. */
export function bombTargets(board: TileBoard, random: Random = Math.random): number[] {
  if (!hasLettersToRemove(board)) return [];
  return shuffled(surplusPositions(board), random).slice(0, bombStrength(board));
}

/**
 * Returns all positions except those of the letters that spell the word. Of two equal letters the one in the answer
 * row is kept.
 */
function surplusPositions(board: TileBoard): number[] {
  const tiles = [...board.slots, ...board.pool];
  const kept = new Set<number>();
  for (const slot of board.slots.keys()) {
    const needed = letterOf(board, slot);
    const keep =
      board.slots[slot]?.state === 'revealed'
        ? slot
        : tiles.findIndex((tile, at) => tile?.state === 'normal' && tile.letter === needed && !kept.has(at));
    kept.add(keep);
  }
  return [...tiles.keys()].filter((position) => tiles[position] && !kept.has(position));
}
