import { browserStorage, saveItem } from '../backend/storage';
import { packGuessLog, unpackGuessLog } from '../records/guessLog';
import type { GuessDraft } from './GuessPlay';

interface Kept {
  readonly drawing: string;
  readonly tileSet: string;
  readonly log: string;
  readonly isHintOffered?: boolean;
}

export interface KeptGuess extends GuessDraft {
  /** Each guess offers one hint for watching an ad. Saved with the next move, which may be that hint. */
  isHintOffered: boolean;
}

const storage = browserStorage();

/**
 * Saves an unfinished guess on the phone. Each game and group has one entry, which the next guess overwrites if this
 * one was finished on another phone.
 */
export function guessDraft(playerId: string, placeId: string, drawingId: string): KeptGuess {
  const key = `guess.${playerId}.${placeId}`;
  return {
    isHintOffered: true,
    read() {
      try {
        const kept = JSON.parse(storage.getItem(key) ?? 'null') as Kept | null;
        if (kept?.drawing !== drawingId) return undefined;
        this.isHintOffered = kept.isHintOffered ?? true;
        return { tileSet: kept.tileSet, commands: unpackGuessLog(kept.log) };
      } catch (error) {
        console.error('An unfinished guess cannot be read', error);
        return undefined;
      }
    },
    keep({ tileSet = '', commands }) {
      const { isHintOffered } = this;
      const kept: Kept = { drawing: drawingId, tileSet, log: packGuessLog(commands), isHintOffered };
      saveItem(storage, key, JSON.stringify(kept));
    },
    forget: () => storage.removeItem(key),
  };
}
