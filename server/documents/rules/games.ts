import type { DocumentPath, StoredMap } from '../../../src/backend/Documents';
import type { RuleTable } from '../AccessRules';

const includes = (list: unknown, playerId: string) => Array.isArray(list) && list.includes(playerId);

/** Whether the player takes part in the game that the path lies in. */
export function playsIn(
  playerId: string,
  path: DocumentPath,
  get: (path: DocumentPath) => StoredMap | undefined,
): boolean {
  return includes(get(path.slice(0, 2))?.players, playerId);
}

export const gameRules: RuleTable = {
  games_v1: {
    indexes: [['players']],
    read: ({ data, playerId }) => !data || includes(data.players, playerId),
    write: ({ before, after, playerId }) =>
      [before, after].every((game) => !game || includes(game.players, playerId)),
  },
  'games_v1/chat': {
    indexes: [['time']],
    read: ({ path, playerId, get }) => playsIn(playerId, path, get),
    write: ({ path, playerId, getBefore }) => playsIn(playerId, path, getBefore),
  },
  'games_v1/chat_logs': {
    read: ({ path, playerId, get }) => playsIn(playerId, path, get),
    write: ({ path, playerId, getBefore }) => playsIn(playerId, path, getBefore),
  },
  matchmaking: {
    indexes: [['createdBy'], ['matched']],
    read: ({ data, playerId }) => !data || data.createdBy === playerId,
    write: ({ before, after, playerId }) =>
      [before, after].every((match) => !match || match.createdBy === playerId),
  },
  drawings_v3: {
    indexes: [['pid'], ['gid']],
    read: () => true,
    write: ({ before, after, playerId }) =>
      [before, after].every((drawing) => !drawing || drawing.pid === playerId),
  },
  'drawings_v3/guess_records': { read: () => true, write: ({ after }) => after !== undefined },
  'drawings_v3/group_guess': { read: () => true, write: ({ id, playerId }) => id === playerId },
};
