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

/** Reason and time of a player's ban. */
const banShape = shape({
  banned: optional(boolean, null),
  /** Reason that is shown to the player. */
  note: maxLength(2000, optional(text, null)),
  updatedAt: optional(time, null),
});
export type BanData = RecordOf<typeof banShape>;

/** Public data of a player. */
export const userShape = shape({
  id: text,
  /** Unique name in lower case. */
  name: text,
  level: optional(integer),
  createdAt: storedAs('created_at', time),
  updatedAt: storedAs('updated_at', optional(time)),
  /** The game neither writes e-mail addresses nor passes them on. */
  email: legacy(text),
  /** Name that other players see. */
  displayName: storedAs('display_name', optional(text)),
  /** A web address, or `storageScheme` followed by a path in our file storage. */
  photo: maxLength(2000, optional(text)),
  photoUpdatedAt: storedAs('photo_updated_at', optional(time)),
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

/** Prefix of addresses in our own file storage. */
export const storageScheme = 'scrawlixme://';

export const avatarPath = (playerId: string): string => `profile/avatar/${playerId}.png`;

/** Hosts on which sign-in providers store photos. Other hosts of theirs can redirect to any address. */
const photoHosts = /^https:\/\/(graph\.facebook\.com|([\w-]+\.)+(fbcdn\.net|fbsbx\.com))\//;

/**
 * Returns whether this can be the photo of that player, since records of others may hold any text. Any other host
 * would learn who looks at the player, and when.
 */
export function isPhotoAddress(photo: string, playerId: string): boolean {
  return photo === `${storageScheme}${avatarPath(playerId)}` || photoHosts.test(photo);
}

/** Returns a player's photo as `viewerId` may see it, or "". Players always see their own. */
export function visiblePhoto({ id, photo = '', hideAvatar }: UserData, viewerId: string): string {
  const isHidden = hideAvatar === true && id !== viewerId;
  return !isHidden && isPhotoAddress(photo, id) ? photo : '';
}

/** Means "no such player": real players have an id. */
export const emptyUserData: UserData = {
  id: '',
  name: '',
  level: 0,
  createdAt: Timestamp.now(),
  isVerified: false,
};

/** Returns the first record of a new player. */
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
