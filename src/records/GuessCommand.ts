/**
 * One move in a guess. `useBomb`, `useBullseye`, `useBulb` and `shuffle` are older forms: they are still replayed,
 * but no longer recorded. Positions on the board count the answer's slots first, then those of the letter pool.
 */
export type GuessMove =
  | { readonly type: 'unknown' | 'start' | 'recall' | 'success' | 'giveUp' }
  /** `index` is the position in the pool that was tapped. */
  | { readonly type: 'guessLetter'; readonly index: number }
  /** `index` is the answer's slot that was emptied. */
  | { readonly type: 'recallLetter'; readonly index: number }
  | { readonly type: 'useBomb' | 'useBombV2'; readonly indexes?: readonly number[] }
  /**
   * `index` is the answer's slot, `tile` the position from which the tile came; in the older forms the tile's first
   * position.
   */
  | {
      readonly type: 'useBulb' | 'useBullseye' | 'useBulbV2' | 'useBullseyeV2';
      readonly index: number;
      readonly tile: number;
    }
  | { readonly type: 'shuffle'; readonly order: readonly number[] }
  | { readonly type: 'shuffleV2'; readonly seed: number }
  | { readonly type: 'swapTiles'; readonly tileIndexA: number; readonly tileIndexB: number };

/** Data stored with a move: single bytes in this order, or one list after its length. */
export type GuessPayload =
  readonly string[] | { readonly list: string; readonly emptyAs: readonly number[] | undefined };

/**
 * Data stored with each kind of move. A kind's position in this table is its number in stored logs, so add new kinds
 * at the end. Apps that don't know them yet skip them.
 */
export const guessPayloads: Readonly<Record<GuessMove['type'], GuessPayload>> = {
  unknown: [],
  start: [],
  guessLetter: ['index'],
  useBomb: { list: 'indexes', emptyAs: undefined },
  useBullseye: ['index', 'tile'],
  useBulb: ['index', 'tile'],
  shuffle: { list: 'order', emptyAs: [] },
  recall: [],
  success: [],
  giveUp: [],
  recallLetter: ['index'],
  shuffleV2: ['seed'],
  useBombV2: { list: 'indexes', emptyAs: undefined },
  swapTiles: ['tileIndexA', 'tileIndexB'],
  useBulbV2: ['index', 'tile'],
  useBullseyeV2: ['index', 'tile'],
};

/** A move with the milliseconds since the previous one. */
export type GuessCommand = GuessMove & { readonly ctime: number };
