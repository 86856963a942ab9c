import type { Word, WordDifficulty } from '../../records/Word';
import type { GameAction } from '../../registry/contracts/LevelProgressionService';

const names = { easy: 'Easy', medium: 'Medium', hard: 'Hard' } as const satisfies Record<
  WordDifficulty,
  string
>;

/** What drawing or guessing a word counts as. */
export const actionOf = (did: 'draw' | 'guess', { difficulty }: Word): GameAction =>
  `${did}${names[difficulty]}`;
