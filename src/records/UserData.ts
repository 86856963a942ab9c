import type { WriteMap, WriteValue } from '../backend/Documents';
import { Timestamp } from '../backend/Timestamp';
import { type Fields, isMissing, optional, readInteger, readMap, readText, readTruth } from './fields';
import { readStatsData, type StatsData, statsDataToJson } from './StatsData';
import { dateFromJson } from './times';

/** Why and since when a player is kept out. */
export interface BanData {
  readonly banned?: boolean;
  /** The reason, as the player reads it. */
  readonly note?: string;
  readonly updatedAt?: Timestamp;
}

/** What everybody may know about a player. */
export interface UserData {
  readonly id: string;
  /** Unique and in lower case. */
  readonly name: string;
  readonly level?: number;
  readonly createdAt: Timestamp;
  readonly updatedAt?: Timestamp;
  /** Read from old documents; the game neither writes nor hands on e-mail addresses. */
  readonly email?: string;
  /** The name that others see. */
  readonly displayName?: string;
  /** A web address, or a path in our file storage after `storageScheme`. */
  readonly photo?: string;
  readonly isVerified: boolean;
  readonly stats?: StatsData;
  readonly title?: string;
  readonly badge?: string;
  readonly suspended?: boolean;
  readonly banData?: BanData;
  readonly hideAvatar?: boolean;
  readonly restrictTill?: Timestamp;
}

/** Starts the addresses of pictures in our own file storage. */
export const storageScheme = 'scrawlixme://';

export const avatarPath = (playerId: string): string => `profile/avatar/${playerId}.png`;

/** Whether this can be the photo of that player; records of others may hold any text. */
export function isPhotoAddress(photo: string, playerId: string): boolean {
  return photo.startsWith('https://') || photo === `${storageScheme}${avatarPath(playerId)}`;
}

/** Stands for "no such player"; real players have an id. */
export const emptyUserData: UserData = {
  id: '',
  name: '',
  level: 0,
  createdAt: Timestamp.now(),
  isVerified: false,
};

/** The first record of a new player. */
export function newUserData(
  displayName: string | undefined,
  userId: string,
  userName: string,
  photo: string | undefined,
): UserData {
  const now = Timestamp.now();
  return {
    id: userId,
    name: userName,
    level: 0,
    createdAt: now,
    updatedAt: now,
    displayName,
    photo,
    isVerified: false,
  };
}

const readTime = (fields: Fields, key: string): Timestamp => dateFromJson(fields[key]);

function readBanData(fields: Fields): BanData {
  return {
    banned: optional(fields, 'banned', readTruth, undefined),
    note: optional(fields, 'note', readText, undefined),
    updatedAt: optional(fields, 'updatedAt', readTime, undefined),
  };
}

export function readUserData(fields: Fields): UserData {
  if (fields.created_at === undefined) throw new TypeError('"created_at" is missing');
  const stats = optional(fields, 'stats', readMap, undefined);
  const banData = optional(fields, 'playerBanData', readMap, undefined);
  return {
    id: readText(fields, 'id'),
    name: readText(fields, 'name'),
    level: optional(fields, 'level', readInteger, undefined),
    createdAt: dateFromJson(fields.created_at),
    updatedAt: optional(fields, 'updated_at', readTime, undefined),
    email: optional(fields, 'email', readText, undefined),
    displayName: optional(fields, 'display_name', readText, undefined),
    photo: optional(fields, 'photo', readText, undefined),
    isVerified: optional(fields, 'isVerified', readTruth, false),
    stats: stats && readStatsData(stats),
    title: optional(fields, 'title', readText, undefined),
    badge: optional(fields, 'badge', readText, undefined),
    suspended: optional(fields, 'suspended', readTruth, undefined),
    banData: banData && readBanData(banData),
    hideAvatar: optional(fields, 'hideAvatar', readTruth, undefined),
    restrictTill: optional(fields, 'restrictTill', readTime, undefined),
  };
}

export function userDataToJson(user: UserData): WriteMap {
  const ban = user.banData;
  const fields: Record<string, WriteValue | undefined> = {
    id: user.id,
    name: user.name,
    level: user.level,
    created_at: user.createdAt,
    updated_at: user.updatedAt,
    display_name: user.displayName,
    photo: user.photo,
    isVerified: user.isVerified,
    stats: user.stats && statsDataToJson(user.stats),
    title: user.title,
    badge: user.badge,
    suspended: user.suspended,
    playerBanData: ban && {
      banned: ban.banned ?? null,
      note: ban.note ?? null,
      updatedAt: ban.updatedAt ?? null,
    },
    hideAvatar: user.hideAvatar,
    restrictTill: user.restrictTill,
  };
  return Object.fromEntries(
    Object.entries(fields).filter((field): field is [string, WriteValue] => !isMissing(field[1])),
  );
}
