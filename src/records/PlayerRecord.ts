import { nowMillis } from '../backend/clock';
import { Timestamp } from '../backend/Timestamp';
import { day } from '../state/durations';
import { emptyUserData, type UserData } from './UserData';
import { defaultPresence, type UserPresenceData } from './UserPresenceData';

/** A player's public record, with their presence. */
export interface PlayerRecord {
  readonly user: UserData;
  readonly presence: UserPresenceData;
}

/** Means "no player". Compare with `isEmptyPlayer`. */
export const emptyPlayerRecord: PlayerRecord = { user: emptyUserData, presence: defaultPresence };

export const isEmptyPlayer = (player: PlayerRecord | undefined): boolean => !player?.user.id;

/** Anything but spaces and characters that are never drawn. */
const visible = /[^\s\p{Default_Ignorable_Code_Point}\u2800]/u;

/** Returns the name to show for a player. */
export function playerDisplayName({ user }: PlayerRecord): string {
  if (user.displayName && visible.test(user.displayName)) return user.displayName;
  if (user.name.length < 2) return user.name;
  return user.name[0]!.toUpperCase() + user.name.slice(1).toLowerCase();
}

/** Returns the name to show for a player whose record has been looked for, also if the account is deleted. */
export const foundPlayerName = (player: PlayerRecord): string =>
  isEmptyPlayer(player) ? 'Somebody' : playerDisplayName(player);

/** Returns the level to show below a player's name; "" until the record has arrived. */
export const levelText = (player: PlayerRecord): string =>
  isEmptyPlayer(player) ? '' : `Level ${player.user.level ?? 0}`;

export const drawingsMade = ({ user }: PlayerRecord): number => user.stats?.drawings ?? 0;
export const gamesPlayed = ({ user }: PlayerRecord): number => user.stats?.games ?? 0;
export const guessesMade = ({ user }: PlayerRecord): number => user.stats?.guessing ?? 0;
export const isBanned = ({ user }: PlayerRecord): boolean => user.banData?.banned === true;
export const isSuspended = ({ user }: PlayerRecord): boolean => user.suspended === true;
/** True if both records allow or forbid the player to play for the same reasons. */
export const hasSameBans = (one: PlayerRecord, other: PlayerRecord): boolean =>
  isBanned(one) === isBanned(other) && isSuspended(one) === isSuspended(other);
/** Players without a level haven't finished the tutorial. */
export const hasLevel = ({ user }: PlayerRecord): boolean => (user.level ?? 0) >= 1;
export const shownTitle = ({ user }: PlayerRecord): string => user.title ?? 'Newbie';
export const shownBadge = ({ user }: PlayerRecord): string => user.badge ?? 'bdgNewbie';

/** Returns the age of the account in whole days. */
export function accountAgeDays({ user }: PlayerRecord): number {
  return Math.trunc((nowMillis() - user.createdAt.toMillis()) / day);
}

/** Ignores an online status that hasn't been updated for a day: the phone could not report the player's leaving. */
export function isPlayerOnline({ user, presence }: PlayerRecord, now = Timestamp.now()): boolean {
  if (user.suspended || presence.status !== 'online') return false;
  const lastSeen = presence.lastSeen ?? now;
  return Math.abs(now.toMillis() - lastSeen.toMillis()) < day;
}

/**
 * Compares two players: online ones come first, in their given order, then the others by when they were last seen.
 */
export function orderSearchResults(one: PlayerRecord, other: PlayerRecord): number {
  const [oneOnline, otherOnline] = [isPlayerOnline(one), isPlayerOnline(other)];
  if (oneOnline || otherOnline) return Number(otherOnline) - Number(oneOnline);
  return (other.presence.lastSeen?.toMillis() ?? 0) - (one.presence.lastSeen?.toMillis() ?? 0);
}
