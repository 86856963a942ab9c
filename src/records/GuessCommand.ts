/** The kinds of a guesser's moves; the position in this list is the number in the packed log. */
export const guessCommandTypes = [
  'unknown',
  'start',
  'guessLetter',
  'useBomb',
  'useBullseye',
  'useBulb',
  'shuffle',
  'recall',
  'success',
  'giveUp',
  'recallLetter',
  'shuffleV2',
  'useBombV2',
  'swapTiles',
  'useBulbV2',
  'useBullseyeV2',
] as const;
export type GuessCommandType = (typeof guessCommandTypes)[number];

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

/** A move and the milliseconds since the one before. */
export type GuessCommand = GuessMove & { readonly ctime: number };

/** A command as a plain map, for people and tools that look into a log. */
export function guessCommandToMap({ type, ctime, ...payload }: GuessCommand): Record<string, unknown> {
  return { ctype: type, ctime, ...payload };
}
