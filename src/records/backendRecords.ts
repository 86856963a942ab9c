import { boolean, integer, shape, text, texts, time, withDefault } from './shape';

/** Where notifications reach a player: one for each phone. */
export const pushTokenShape = shape({ playerId: text, platform: text, token: text, updatedAt: time });

/** A group that can be found, by every beginning of every word of its name. */
export const groupSearchShape = shape({
  terms: texts,
  /** Milliseconds. */
  activeAt: integer,
});

/** A player who has asked for their account to be deleted. */
export const deletionRequestShape = shape({
  playerId: text,
  askedAt: time,
  /** A suspension that somebody else ordered stays when the player changes their mind. */
  wasSuspended: withDefault(boolean, false),
});
