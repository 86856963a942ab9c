import { pickIndex, type Random, seededRandom, shuffled } from '../../random';

/** A revealed tile is known to be right and stays in its answer slot for good. */
export type TileState = 'normal' | 'revealed';

export interface LetterTile {
  readonly letter: string;
  readonly state: TileState;
  /** The pool place that it goes back to. */
  readonly homeIndex: number;
}

export type MaybeTile = LetterTile | undefined;

/**
 * One guess: the word, its answer slots and the pool of letters. A plain value: every operation
 * answers a `BoardStep` with the next board and what moved, or undefined when it refuses.
 *
 * Positions number the answer slots first and the pool places after them.
 */
export interface TileBoard {
  readonly word: string;
  readonly slots: readonly MaybeTile[];
  readonly pool: readonly MaybeTile[];
  /** The pool's letters at the beginning: enough to set up the same board again. */
  readonly tileSet: string;
}

/** A place that shows something else now. `from` is the position where its tile stood before. */
export interface PlaceChange {
  readonly position: number;
  readonly tile: MaybeTile;
  readonly from?: number;
}

export interface BoardStep {
  readonly board: TileBoard;
  /** In order: a later change of the same place counts. */
  readonly changes: readonly PlaceChange[];
  /** The letters that leave the board are blown off it. */
  readonly isBlast?: boolean;
}

const fullPool = 12;
const alphabet = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ';

/** Letters and digits that can be seen: blanks, emoji and marks without a shape make no tile that can be told apart. */
const solvable = /^(?:(?!\p{Default_Ignorable_Code_Point})[\p{L}\p{N}])+$/u;

/** Whether a board has room and tiles for the word: a player can't solve any other. */
export const fitsBoard = (word: string): boolean =>
  // Some letters become two as capitals.
  solvable.test(word) && word.length <= fullPool && word.toUpperCase().length === word.length;

/** A new board: the word's letters, filled up to twelve, in random order. */
export function newTileBoard(word: string, random: Random = Math.random): TileBoard {
  const letters = [...word].map((letter) => letter.toUpperCase());
  while (letters.length < fullPool) letters.push(alphabet[pickIndex(random, alphabet.length)]!);
  return restoreTileBoard(word, shuffled(letters, random).join(''));
}

/** The board that another player had, from its tile set. */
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

/** Exchanges two places, whatever they hold. */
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

/** What a drop does. */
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

/** The tile goes home, or to the first free pool place when another one stands there. */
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

/** The same seed gives the same order on every device. */
export function shuffleTiles(board: TileBoard, seed: number): BoardStep {
  return exchangePoolPairs(board, shuffled([...board.pool.keys()], seededRandom(seed)));
}

/** Exchanges the pool places that the order names in pairs, from its end. */
export function exchangePoolPairs(board: TileBoard, order: readonly number[]): BoardStep {
  const first = board.slots.length;
  const pairs: [number, number][] = [];
  for (let end = order.length; end >= 2; end -= 2) pairs.push([order[end - 1]!, order[end - 2]!]);
  return inTurn(board, pairs, (current, [a, b]) => moveTile(current, first + a, first + b));
}

/** Empties places for good. Positions that the board doesn't have are skipped. */
export function removeBoardTiles(board: TileBoard, positions: readonly number[]): BoardStep {
  const changes = positions
    .filter((position) => tileAt(board, position))
    .map((position) => ({ position, tile: undefined }));
  return { ...placed(board, changes), isBlast: changes.length > 0 };
}

/** Carries out one step after another and answers them as a single one. */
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
