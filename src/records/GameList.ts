import { maxLength, shape, texts } from './shape';

/** All games of a player. */
export const gameListShape = shape({ gameIds: maxLength(25_000, texts) });
