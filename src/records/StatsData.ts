import { integer, type RecordOf, shape, withDefault } from './shape';

const count = withDefault(integer, 0);

/** Counts of what a player has done so far. Only the backend changes them. */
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
