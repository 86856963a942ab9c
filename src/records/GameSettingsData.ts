import type { WriteMap } from '../backend/Documents';
import { type Fields, optional, readMap, readTruth } from './fields';

/** Each player's own switches of one game. */
export interface GameSettingsData {
  /** True while the player allows the game's chat; who is missing allows it. */
  readonly chatMuteSettings: Readonly<Record<string, boolean>>;
  /** True when the player has put the game aside. */
  readonly gameArchiveSettings?: Readonly<Record<string, boolean>>;
}

const readSwitches = (fields: Fields, key: string): Record<string, boolean> => {
  const switches = readMap(fields, key);
  return Object.fromEntries(
    Object.keys(switches).map((playerId) => [playerId, readTruth(switches, playerId)]),
  );
};

export function readGameSettingsData(fields: Fields): GameSettingsData {
  const archived = optional(fields, 'archiveGameSettings', readSwitches, undefined);
  return {
    chatMuteSettings: readSwitches(fields, 'chatMuteSettings'),
    ...(archived && { gameArchiveSettings: archived }),
  };
}

export function gameSettingsToJson(settings: GameSettingsData): WriteMap {
  return {
    chatMuteSettings: { ...settings.chatMuteSettings },
    archiveGameSettings: settings.gameArchiveSettings ? { ...settings.gameArchiveSettings } : null,
  };
}
