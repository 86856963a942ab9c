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

/** The slot that received its letter, and the position that the letter came from. */
export interface TileMove {
  readonly slot: number;
  readonly source: number;
}

export type RevealStep = BoardStep & { readonly move: TileMove };

/** Given a slot and a source, does just that: the way in which a replay repeats a hint. */
export interface HintChoice {
  readonly slot?: number;
  readonly source?: number;
}

/** Finds, on the board whose slot was cleared, the position of the letter that belongs there. */
export type SourceFinder = (board: TileBoard, slot: number) => number | undefined;

/** The right letter goes to a slot of the board's choice: an empty one, else a wrong one, else any. */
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

/** The right letter goes to this slot; a wrong one that stood there goes back to the pool. */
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

/** A tile of the pool, else one that stands in another slot. */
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

/** How many letters the next bomb clears: four, after the first bomb one. */
export function bombStrength(board: TileBoard): number {
  const count = countTiles(board);
  return Math.max(0, Math.min(count - board.slots.length, count === board.pool.length ? 4 : 1));
}

/** The positions that a bomb clears, of letters that the word doesn't need. */
export function bombTargets(board: TileBoard, random: Random = Math.random): number[] {
  if (!hasLettersToRemove(board)) return [];
  return shuffled(surplusPositions(board), random).slice(0, bombStrength(board));
}

/** Every tile but those that spell the word; placed tiles are kept before pooled ones. */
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
