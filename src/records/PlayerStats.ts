import type { StoredMap } from '../backend/Documents';
import type { Timestamp } from '../backend/Timestamp';
import { type EventType, eventTypes } from './enumerations';
import { asFields, type Fields, optional, readInteger, readMap, readText, readTexts } from './fields';
import { decodeStoredEnum } from './storedEnum';
import { isoText, timeFromIsoText } from './times';

/** What the player did while at one level. */
export interface LevelStat {
  readonly completedAt: Timestamp;
  readonly drawings: number;
  readonly guesses: number;
}

export interface EventBestScore {
  readonly score: number;
  readonly version: number;
}

/** The player's progress through the levels. */
export interface PlayerStats {
  readonly xp: number;
  readonly badges: readonly string[];
  readonly titles: readonly string[];
  readonly levelStats?: Readonly<Record<number, LevelStat>>;
  readonly eventsBestScore?: Readonly<Partial<Record<EventType, EventBestScore>>>;
}

export const newPlayerStats = (): PlayerStats => ({ xp: 0, badges: [], titles: [] });

function readLevelStats(fields: Fields, key: string): Record<number, LevelStat> {
  return Object.fromEntries(
    Object.entries(readMap(fields, key)).map(([level, value]) => {
      if (!/^-?\d+$/.test(level)) throw new TypeError(`"${level}" is no level`);
      const stat = asFields(value, level);
      const completedAt = timeFromIsoText(readText(stat, 'completedAt'));
      if (!completedAt) throw new TypeError('"completedAt" must be a date');
      return [
        Number(level),
        { completedAt, drawings: readInteger(stat, 'drawings'), guesses: readInteger(stat, 'guesses') },
      ];
    }),
  );
}

function readBestScores(fields: Fields, key: string): Partial<Record<EventType, EventBestScore>> {
  return Object.fromEntries(
    Object.entries(readMap(fields, key)).map(([event, value]) => {
      const best = asFields(value, event);
      return [
        decodeStoredEnum<EventType>(eventTypes, event),
        { score: readInteger(best, 'score'), version: readInteger(best, 'version') },
      ];
    }),
  );
}

export function readPlayerStats(fields: Fields): PlayerStats {
  return {
    xp: readInteger(fields, 'xp'),
    badges: readTexts(fields, 'badges'),
    titles: readTexts(fields, 'titles'),
    levelStats: optional(fields, 'levelStats', readLevelStats, undefined),
    eventsBestScore: optional(fields, 'eventsBestScore', readBestScores, undefined),
  };
}

export function levelStatToJson(stat: LevelStat): StoredMap {
  return { completedAt: isoText(stat.completedAt), drawings: stat.drawings, guesses: stat.guesses };
}

export function playerStatsToJson(stats: PlayerStats): StoredMap {
  const { levelStats, eventsBestScore } = stats;
  return {
    xp: stats.xp,
    badges: [...stats.badges],
    titles: [...stats.titles],
    levelStats: levelStats
      ? Object.fromEntries(Object.entries(levelStats).map(([level, stat]) => [level, levelStatToJson(stat)]))
      : null,
    eventsBestScore: eventsBestScore
      ? Object.fromEntries(
          Object.entries(eventsBestScore).map(([event, best]) => [
            eventTypes[event as EventType],
            { ...best },
          ]),
        )
      : null,
  };
}
