import { browserStorage, keysIn } from '../backend/storage';

export const pendingMoveStorage = browserStorage();

export const pendingMovePrefix = (playerId: string): string => `move.${playerId}.`;

export const pendingMoveKeys = (playerId: string): string[] =>
  keysIn(pendingMoveStorage, pendingMovePrefix(playerId));
