import { newPlayerStats, playerStatsShape } from './PlayerStats';
import { integer, maxLength, nested, optional, type RecordOf, shape, text, withDefault } from './shape';
import { wordUsageShape } from './WordUsage';

const featureShape = shape({
  wordPack: optional(nested(wordUsageShape), null),
  /** Word usage and the group counter can be saved before the first progress is. */
  playerProgress: withDefault(nested(playerStatsShape), newPlayerStats),
  /** How many private groups the player has created. */
  privateGroupsCreated: optional(integer, null),
});

/** A message from the operators; shown once per id. */
const announcementShape = shape({
  type: optional(text, null),
  id: text,
  message: maxLength(2000, text),
});
export type PlayerAnnouncement = RecordOf<typeof announcementShape>;

/** What only the player's own game reads. */
export const privateUserShape = shape({
  featureData: optional(nested(featureShape), null),
  playerAnnouncement: optional(nested(announcementShape)),
});
export type PrivateUserData = RecordOf<typeof privateUserShape>;
export const { read: readPrivateUserData, write: privateUserDataToJson } = privateUserShape;
