import { pickIndex, type Random, seededRandom, shuffled } from '../../random';

/** A revealed tile is right and stays in its answer slot. */
type TileState = 'normal' | 'revealed';

export interface LetterTile {
  readonly letter: string;
  readonly state: TileState;
  /** The pool place to which the tile returns. */
  readonly homeIndex: number;
}

export type MaybeTile = LetterTile | undefined;

/**
 * A guess: the word, its answer slots and the pool of letters. An immutable value: every operation returns a
 * `BoardStep` with the next board and the changed places, or undefined if the move isn't possible.
 *
 * Positions number the answer slots first and the pool places after them.
 */
export interface TileBoard {
  readonly word: string;
  readonly slots: readonly MaybeTile[];
  readonly pool: readonly MaybeTile[];
  /** The pool's initial letters. They are enough to rebuild the board. */
  readonly tileSet: string;
}

/** New content of a place. `from` is the tile's previous position. */
export interface PlaceChange {
  readonly position: number;
  readonly tile: MaybeTile;
  readonly from?: number;
}

export interface BoardStep {
  readonly board: TileBoard;
  /** In order. If a place occurs twice, the later change counts. */
  readonly changes: readonly PlaceChange[];
  /** True if a bomb removes the letters. */
  readonly isBlast?: boolean;
}

const fullPool = 12;
const alphabet = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ';

/** Only visible letters and digits: blanks, emoji and invisible marks make no recognisable tile. */
const solvable = /^(?:(?!\p{Default_Ignorable_Code_Point})[\p{L}\p{N}])+$/u;

/** True if a player can solve the word: the board has enough places and a tile for each letter. */
export const fitsBoard = (word: string): boolean =>
  // Some letters become two when capitalised.
  solvable.test(word) && word.length <= fullPool && word.toUpperCase().length === word.length;

/** Returns a new board: the word's letters, filled up to twelve, in random order. */
export function newTileBoard(word: string, random: Random = Math.random): TileBoard {
  const letters = [...word].map((letter) => letter.toUpperCase());
  while (letters.length < fullPool) letters.push(alphabet[pickIndex(random, alphabet.length)]!);
  return restoreTileBoard(word, shuffled(letters, random).join(''));
}

/** Rebuilds another player's board from its tile set. */
export function restoreTileBoard(word: string, tileSet = ''): TileBoard {
  return {
    word,
    slots: Array.from(word, () => undefined),
    pool: Array.from(tileSet, (letter, homeIndex) => ({ letter, state: 'normal', homeIndex })),
    tileSet,
  };
}

export const tileAt = (board: TileBoard, position: number): MaybeTile =>
  position < board.slots.length ? board.slots[position] : board.pool[position - board.slots.length];

export function currentAnswer(board: TileBoard): string {
  return board.slots.map((tile) => tile?.letter ?? '').join('');
}

export function isBoardSolved(board: TileBoard): boolean {
  return currentAnswer(board).toUpperCase() === board.word.toUpperCase();
}

export function isBoardFilledWrong(board: TileBoard): boolean {
  return board.slots.every((tile) => tile) && !isBoardSolved(board);
}

/** Swaps two places. Either may be empty. */
export function moveTile(board: TileBoard, a: number, b: number): BoardStep | undefined {
  const { length: slotCount } = board.slots;
  const exists = (position: number) =>
    Number.isInteger(position) && position >= 0 && position < slotCount + board.pool.length;
  if (!exists(a) || !exists(b)) return undefined;
  const arrived = (from: number, to: number): PlaceChange => {
    const tile = tileAt(board, from);
    if (!tile) return { position: to, tile };
    const home = to >= slotCount ? to - slotCount : from >= slotCount ? from - slotCount : tile.homeIndex;
    return { position: to, tile: { ...tile, homeIndex: home }, from };
  };
  return placed(board, [arrived(a, b), arrived(b, a)]);
}

/** Moves a dropped tile. */
export function moveTileIfChanged(board: TileBoard, a: number, b: number): BoardStep | undefined {
  return isBoardSolved(board) || a === b ? undefined : moveTile(board, a, b);
}

export function placeTileInFirstSlot(
  board: TileBoard,
  poolIndex: number,
): (BoardStep & { readonly slot: number }) | undefined {
  const slot = board.slots.indexOf(undefined);
  if (isBoardSolved(board) || !board.pool[poolIndex] || slot < 0) return undefined;
  const step = moveTile(board, board.slots.length + poolIndex, slot);
  return step && { ...step, slot };
}

/** Returns a tile to its home place, or to the first free pool place if that is taken. */
export function returnTileToPool(
  board: TileBoard,
  slot: number,
): (BoardStep & { readonly poolIndex: number }) | undefined {
  const tile = board.slots[slot];
  if (isBoardSolved(board) || !tile || tile.state === 'revealed') return undefined;
  const isHomeFree = tile.homeIndex < board.pool.length && !board.pool[tile.homeIndex];
  const poolIndex = isHomeFree ? tile.homeIndex : board.pool.indexOf(undefined);
  if (poolIndex < 0) return undefined;
  const step = moveTile(board, board.slots.length + poolIndex, slot);
  return step && { ...step, poolIndex };
}

export function recallAllTiles(board: TileBoard): BoardStep | undefined {
  const step = inTurn(board, board.slots.keys(), returnTileToPool);
  return step.changes.length > 0 ? step : undefined;
}

/** A seed gives the same order on every device, so that a replay can repeat it. */
export function shuffleTiles(board: TileBoard, seed: number): BoardStep {
  return exchangePoolPairs(board, shuffled([...board.pool.keys()], seededRandom(seed)));
}

/** Swaps pool places in the pairs that `order` names, starting at its end. */
export function exchangePoolPairs(board: TileBoard, order: readonly number[]): BoardStep {
  const first = board.slots.length;
  const pairs: [number, number][] = [];
  for (let end = order.length; end >= 2; end -= 2) pairs.push([order[end - 1]!, order[end - 2]!]);
  return inTurn(board, pairs, (current, [a, b]) => moveTile(current, first + a, first + b));
}

/** Removes the tiles at these positions. Positions that the board doesn't have are ignored. */
export function removeBoardTiles(board: TileBoard, positions: readonly number[]): BoardStep {
  const changes = positions
    .filter((position) => tileAt(board, position))
    .map((position) => ({ position, tile: undefined }));
  return { ...placed(board, changes), isBlast: changes.length > 0 };
}

/** Runs one operation per item and returns all changes as a single step. */
export function inTurn<Item>(
  board: TileBoard,
  items: Iterable<Item>,
  operation: (board: TileBoard, item: Item) => BoardStep | undefined,
): BoardStep {
  let current = board;
  const changes: PlaceChange[] = [];
  for (const item of items) {
    const step = operation(current, item);
    if (!step) continue;
    current = step.board;
    changes.push(...step.changes);
  }
  return { board: current, changes };
}

export function placed(board: TileBoard, changes: readonly PlaceChange[]): BoardStep {
  const slots = [...board.slots];
  const pool = [...board.pool];
  for (const { position, tile } of changes) {
    if (position < slots.length) slots[position] = tile;
    else pool[position - slots.length] = tile;
  }
  return { board: { ...board, slots, pool }, changes };
}
