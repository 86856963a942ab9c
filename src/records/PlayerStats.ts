import { eventTypes } from './enumerations';
import { readMap } from './fields';
import {
  integer,
  isoTime,
  mapOf,
  maxLength,
  nested,
  optional,
  type RecordOf,
  type StoredOf,
  shape,
  storedAs,
  texts,
} from './shape';
import { decodeStoredEnum } from './storedEnum';

/** Number of drawings and guesses that the player made at one level. */
const levelStatShape = shape({ completedAt: isoTime, drawings: integer, guesses: integer });
export type LevelStat = RecordOf<typeof levelStatShape>;

const bestScoreShape = shape({ score: integer, version: integer });
export type EventBestScore = RecordOf<typeof bestScoreShape>;

const bestScore = optional(nested(bestScoreShape));
const bestScores = nested(
  shape({
    guessWord: storedAs(eventTypes.guessWord, bestScore),
    guessIdioms: storedAs(eventTypes.guessIdioms, bestScore),
    unknown: storedAs(eventTypes.unknown, bestScore),
  }),
);

/** The player's progress through the levels. */
export const playerStatsShape = shape({
  xp: integer,
  badges: maxLength(1000, texts),
  titles: maxLength(1000, texts),
  levelStats: optional(maxLength(1000, mapOf(nested(levelStatShape), /^-?\d+$/)), null),
  eventsBestScore: optional(
    {
      ...bestScores,
      read(fields, key) {
        for (const event of Object.keys(readMap(fields, key))) decodeStoredEnum(eventTypes, event);
        return bestScores.read(fields, key);
      },
    },
    null,
  ),
});
export type PlayerStats = RecordOf<typeof playerStatsShape>;
export type StoredPlayerStats = StoredOf<typeof playerStatsShape>;

export const newPlayerStats: PlayerStats = { xp: 0, badges: [], titles: [] };
