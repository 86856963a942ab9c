/**
 * One move. `useBomb`, `useBullseye`, `useBulb` and `shuffle` are older forms: still replayed, no
 * longer recorded. Board positions number the answer slots first and the pool places after them.
 */
export type GuessMove =
  | { readonly type: 'unknown' | 'start' | 'recall' | 'success' | 'giveUp' }
  /** The pool place that was tapped. */
  | { readonly type: 'guessLetter'; readonly index: number }
  /** The answer slot that was emptied. */
  | { readonly type: 'recallLetter'; readonly index: number }
  | { readonly type: 'useBomb' | 'useBombV2'; readonly indexes?: readonly number[] }
  /** The answer slot, and the tile that came there: its position, in the older forms its home place. */
  | {
      readonly type: 'useBulb' | 'useBullseye' | 'useBulbV2' | 'useBullseyeV2';
      readonly index: number;
      readonly tile: number;
    }
  | { readonly type: 'shuffle'; readonly order: readonly number[] }
  | { readonly type: 'shuffleV2'; readonly seed: number }
  | { readonly type: 'swapTiles'; readonly tileIndexA: number; readonly tileIndexB: number };

/** What a move carries: single bytes in packed order, or one list after its length. */
export type GuessPayload =
  readonly string[] | { readonly list: string; readonly emptyAs: readonly number[] | undefined };

/**
 * The kinds of moves by what they carry. Their place in this table is their number in stored logs: new ones
 * come last. Apps that don't know them yet skip them.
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

/** A move and the milliseconds since the one before. */
export type GuessCommand = GuessMove & { readonly ctime: number };
