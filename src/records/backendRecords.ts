import { readNumber } from './fields';
import { boolean, type Field, maxLength, shape, text, texts, time, withDefault } from './shape';

/** Address for push notifications to one of a player's phones. */
export const pushTokenShape = shape({
  playerId: text,
  platform: text,
  token: maxLength(4096, text),
  updatedAt: time,
});

/** Has fractions, since the backend's own times do. */
const milliseconds: Field<number> = { read: readNumber, write: (value) => value };

/** A group in the search index, with every beginning of every word in its name. */
export const groupSearchShape = shape({
  terms: texts,
  /** Time of the last activity in milliseconds. */
  activeAt: milliseconds,
});

/** A player in the search index, with their display name in lower case. */
export const playerSearchShape = shape({ name: text });

/** The last time that a group's invitation to a player was announced. Its id consists of both ids. */
export const announcedInviteShape = shape({ playerId: text, at: time });

/** The last time that a player was notified of a new game. Its id consists of the ids of who started it and the player. */
export const announcedGameShape = shape({ playerId: text, at: time });

/** A robot's next move. Its id is that of the game, match request or group. */
export const robotPlanShape = shape({ at: time });

/** A player who has requested the deletion of their account. */
export const deletionRequestShape = shape({
  playerId: text,
  askedAt: time,
  /**
   * True if the player was already suspended for another reason. Then withdrawing the request doesn't end the
   * suspension.
   */
  wasSuspended: withDefault(boolean, false),
});
