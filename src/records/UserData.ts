import { Timestamp } from '../backend/Timestamp';
import { statsShape } from './StatsData';
import {
  boolean,
  integer,
  legacy,
  maxLength,
  nested,
  optional,
  type RecordOf,
  shape,
  storedAs,
  text,
  time,
  withDefault,
} from './shape';

/** Why and since when a player is kept out. */
const banShape = shape({
  banned: optional(boolean, null),
  /** The reason, as the player reads it. */
  note: maxLength(2000, optional(text, null)),
  updatedAt: optional(time, null),
});
export type BanData = RecordOf<typeof banShape>;

/** What everybody may know about a player. */
export const userShape = shape({
  id: text,
  /** Unique and in lower case. */
  name: text,
  level: optional(integer),
  createdAt: storedAs('created_at', time),
  updatedAt: storedAs('updated_at', optional(time)),
  /** The game neither writes nor hands on e-mail addresses. */
  email: legacy(text),
  /** The name that others see. */
  displayName: storedAs('display_name', optional(text)),
  /** A web address, or a path in our file storage after `storageScheme`. */
  photo: maxLength(2000, optional(text)),
  isVerified: withDefault(boolean, false),
  stats: optional(nested(statsShape)),
  title: optional(text),
  badge: optional(text),
  suspended: optional(boolean),
  banData: storedAs('playerBanData', optional(nested(banShape))),
  hideAvatar: optional(boolean),
  restrictTill: optional(time),
});
export type UserData = RecordOf<typeof userShape>;
export const { read: readUserData, write: userDataToJson } = userShape;

/** Starts the addresses of pictures in our own file storage. */
export const storageScheme = 'scrawlixme://';

export const avatarPath = (playerId: string): string => `profile/avatar/${playerId}.png`;

/** Where the sign-in providers keep photos. Their other hosts lead on to any address. */
const photoHosts = /^https:\/\/(graph\.facebook\.com|([\w-]+\.)+(fbcdn\.net|fbsbx\.com))\//;

/**
 * Whether this can be the photo of that player; records of others may hold any text. Any other host would learn who
 * looks at the player, and when.
 */
export function isPhotoAddress(photo: string, playerId: string): boolean {
  return photo === `${storageScheme}${avatarPath(playerId)}` || photoHosts.test(photo);
}

/** The stored photo of a player as `viewerId` may see it; "" for none. Players always see their own. */
export function visiblePhoto({ id, photo = '', hideAvatar }: UserData, viewerId: string): string {
  const isHidden = hideAvatar === true && id !== viewerId;
  return !isHidden && isPhotoAddress(photo, id) ? photo : '';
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
