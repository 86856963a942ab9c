import type { GameModel } from '../../data/games/GameModel';

/** Properties of a game for analytics. */
export const gameProperties = ({ game }: GameModel) => ({
  game_id: game?.id ?? '',
  game_type: game?.type ?? 'unknown',
  streak: game?.streak ?? 0,
  max_streak: game?.maxStreak ?? 0,
});
