import { browserStorage } from '../backend/storage';

export const pendingMoveStorage = browserStorage();

export const pendingMovePrefix = (playerId: string): string => `move.${playerId}.`;

export function pendingMoveKeys(playerId: string): string[] {
  const keys = Array.from(
    { length: pendingMoveStorage.length },
    (_, index) => pendingMoveStorage.key(index) ?? '',
  );
  return keys.filter((key) => key.startsWith(pendingMovePrefix(playerId)));
}
