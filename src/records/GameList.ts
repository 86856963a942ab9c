import { maxLength, shape, texts } from './shape';

/** All games that a player has ever begun: the list hardly ever gets shorter. */
export const gameListShape = shape({ gameIds: maxLength(25_000, texts) });
