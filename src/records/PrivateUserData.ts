import type { StoredMap } from '../backend/Documents';
import { type Fields, optional, readInteger, readMap, readText } from './fields';
import { newPlayerStats, type PlayerStats, playerStatsToJson, readPlayerStats } from './PlayerStats';
import { readWordUsage, type WordUsage, wordUsageToJson } from './WordUsage';

export interface FeatureData {
  readonly wordPack?: WordUsage;
  readonly playerProgress: PlayerStats;
  /** How many private groups the player has created. */
  readonly privateGroupsCreated?: number;
}

/** A message from the operators; shown once per id. */
export interface PlayerAnnouncement {
  readonly type?: string;
  readonly id: string;
  readonly message: string;
}

/** What only the player's own game reads. */
export interface PrivateUserData {
  readonly featureData?: FeatureData;
  readonly playerAnnouncement?: PlayerAnnouncement;
}

function readFeatureData(fields: Fields): FeatureData {
  const wordPack = optional(fields, 'wordPack', readMap, undefined);
  // Word usage and the group counter can be saved before the first progress is.
  const progress = optional(fields, 'playerProgress', readMap, undefined);
  return {
    wordPack: wordPack && readWordUsage(wordPack),
    playerProgress: progress ? readPlayerStats(progress) : newPlayerStats(),
    privateGroupsCreated: optional(fields, 'privateGroupsCreated', readInteger, undefined),
  };
}

function readAnnouncement(fields: Fields): PlayerAnnouncement {
  return {
    type: optional(fields, 'type', readText, undefined),
    id: readText(fields, 'id'),
    message: readText(fields, 'message'),
  };
}

export function readPrivateUserData(fields: Fields): PrivateUserData {
  const featureData = optional(fields, 'featureData', readMap, undefined);
  const announcement = optional(fields, 'playerAnnouncement', readMap, undefined);
  return {
    featureData: featureData && readFeatureData(featureData),
    playerAnnouncement: announcement && readAnnouncement(announcement),
  };
}

export function privateUserDataToJson({ featureData, playerAnnouncement }: PrivateUserData): StoredMap {
  const stored: StoredMap = {
    featureData: featureData
      ? {
          wordPack: featureData.wordPack ? wordUsageToJson(featureData.wordPack) : null,
          playerProgress: playerStatsToJson(featureData.playerProgress),
          privateGroupsCreated: featureData.privateGroupsCreated ?? null,
        }
      : null,
  };
  if (playerAnnouncement) {
    const { type = null, id, message } = playerAnnouncement;
    stored.playerAnnouncement = { type, id, message };
  }
  return stored;
}
