import { browserStorage, saveItem } from '../backend/storage';
import { packGuessLog, unpackGuessLog } from '../records/guessLog';
import type { GuessDraft } from './GuessPlay';

interface Kept {
  readonly drawing: string;
  readonly tileSet: string;
  readonly log: string;
}

const storage = browserStorage();

/**
 * Keeps a player's guess on the phone until it is over. There is one in each game and group: the next one takes the
 * place of one that was decided elsewhere.
 */
export function guessDraft(playerId: string, placeId: string, drawingId: string): GuessDraft {
  const key = `guess.${playerId}.${placeId}`;
  return {
    read() {
      try {
        const kept = JSON.parse(storage.getItem(key) ?? 'null') as Kept | null;
        if (kept?.drawing !== drawingId) return undefined;
        return { tileSet: kept.tileSet, commands: unpackGuessLog(kept.log) };
      } catch (error) {
        console.error('An unfinished guess cannot be read', error);
        return undefined;
      }
    },
    keep({ tileSet = '', commands }) {
      const kept: Kept = { drawing: drawingId, tileSet, log: packGuessLog(commands) };
      saveItem(storage, key, JSON.stringify(kept));
    },
    forget: () => storage.removeItem(key),
  };
}
