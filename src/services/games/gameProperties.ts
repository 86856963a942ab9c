import type { GameModel } from '../../data/games/GameModel';

/** What analytics say of a game. */
export const gameProperties = ({ game }: GameModel) => ({
  game_id: game?.id ?? '',
  game_type: game?.type ?? 'unknown',
  streak: game?.streak ?? 0,
  max_streak: game?.maxStreak ?? 0,
});
