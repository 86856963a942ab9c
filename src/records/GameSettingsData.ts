import { mapOf, optional, type RecordOf, shape, storedAs, truth, upTo } from './shape';

const switches = upTo(2, mapOf(truth));

/** Each player's own switches of one game. */
export const gameSettingsShape = shape({
  /** True while the player allows the game's chat; who is missing allows it. */
  chatMuteSettings: switches,
  /** True when the player has put the game aside. */
  gameArchiveSettings: storedAs('archiveGameSettings', optional(switches, null)),
});
export type GameSettingsData = RecordOf<typeof gameSettingsShape>;
