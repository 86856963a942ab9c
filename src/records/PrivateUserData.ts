import { newPlayerStats, playerStatsShape } from './PlayerStats';
import { integer, maxLength, nested, optional, type RecordOf, shape, text, withDefault } from './shape';
import { wordUsageShape } from './WordUsage';

const featureShape = shape({
  wordPack: optional(nested(wordUsageShape), null),
  /** Has a default, since word usage and the group counter can be saved before the first progress. */
  playerProgress: withDefault(nested(playerStatsShape), newPlayerStats),
  /** Number of private groups that the player has created. */
  privateGroupsCreated: optional(integer, null),
});

/** A message from the operators, which is shown once for each id. */
const announcementShape = shape({
  type: optional(text, null),
  id: text,
  message: maxLength(2000, text),
});
export type PlayerAnnouncement = RecordOf<typeof announcementShape>;

/** Data of a player that only their own game reads. */
export const privateUserShape = shape({
  featureData: optional(nested(featureShape), null),
  playerAnnouncement: optional(nested(announcementShape)),
});
export type PrivateUserData = RecordOf<typeof privateUserShape>;
export const { read: readPrivateUserData, write: privateUserDataToJson } = privateUserShape;
