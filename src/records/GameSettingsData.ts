import { boolean, mapOf, maxLength, optional, type RecordOf, shape, storedAs } from './shape';

const switches = maxLength(2, mapOf(boolean));

/** Settings of one game, by player. */
export const gameSettingsShape = shape({
  /** True while the player allows the game's chat. Players without an entry allow it. */
  chatMuteSettings: switches,
  /** True if the player has archived the game. */
  gameArchiveSettings: storedAs('archiveGameSettings', optional(switches, null)),
});
export type GameSettingsData = RecordOf<typeof gameSettingsShape>;
