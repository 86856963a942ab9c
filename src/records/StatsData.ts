import { integer, type RecordOf, shape, withDefault } from './shape';

const count = withDefault(integer, 0);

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
