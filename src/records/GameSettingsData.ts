import { boolean, mapOf, maxLength, optional, type RecordOf, shape, storedAs } from './shape';

const switches = maxLength(2, mapOf(boolean));

/** Each player's own switches of one game. */
export const gameSettingsShape = shape({
  /** True while the player allows the game's chat; who is missing allows it. */
  chatMuteSettings: switches,
  /** True when the player has put the game aside. */
  gameArchiveSettings: storedAs('archiveGameSettings', optional(switches, null)),
});
export type GameSettingsData = RecordOf<typeof gameSettingsShape>;
