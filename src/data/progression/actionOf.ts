import type { Word, WordDifficulty } from '../../records/Word';
import type { GameAction } from '../../registry/contracts/LevelProgressionService';

const names = { easy: 'Easy', medium: 'Medium', hard: 'Hard' } as const satisfies Record<
  WordDifficulty,
  string
>;

/** Returns the action that earns experience for drawing or guessing a word. */
export const actionOf = (did: 'draw' | 'guess', { difficulty }: Word): GameAction =>
  `${did}${names[difficulty]}`;
