import { integer, orElse, type RecordOf, shape } from './shape';

const count = orElse(integer, 0);

/** What a player has done so far. The backend counts; the game only reads. */
export const statsShape = shape({
  drawings: count,
  guessing: count,
  games: count,
  drawingsGuessed: count,
  drawingsFailed: count,
  drawingsReceived: count,
  guessSuccess: count,
});
export type StatsData = RecordOf<typeof statsShape>;

export const noStats: StatsData = statsShape.read({});
