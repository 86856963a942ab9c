import { maxLength, shape, texts } from './shape';

/** All games that a player has ever started: ids are hardly ever removed. */
export const gameListShape = shape({ gameIds: maxLength(25_000, texts) });
