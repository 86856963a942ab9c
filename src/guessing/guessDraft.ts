import { nowMillis } from '../backend/clock';
import { browserStorage, keysIn, saveItem } from '../backend/storage';
import { packGuessLog, unpackGuessLog } from '../records/guessLog';
import type { GuessDraft } from './GuessPlay';

interface Kept {
  readonly drawing: string;
  readonly tileSet: string;
  readonly log: string;
  readonly isHintOffered?: boolean;
  /** When the last move was made. Drafts of older versions lack it. */
  readonly at?: number;
}

export interface SavedGuess extends GuessDraft {
  /** Each guess offers one hint for watching an ad. Saved with the next move, which may be that hint. */
  isHintOffered: boolean;
}

const storage = browserStorage();
const prefix = 'guess.';
/** Most drafts on the phone. Those of ended events and deleted games are never finished and would pile up. */
const maxDrafts = 100;

/**
 * Saves an unfinished guess on the phone. Each game and group has one entry, which the next guess overwrites if this
 * one was finished on another phone.
 */
export function guessDraft(playerId: string, placeId: string, drawingId: string): SavedGuess {
  const key = `${prefix}${playerId}.${placeId}`;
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
    save({ tileSet = '', commands }) {
      const { isHintOffered } = this;
      const log = packGuessLog(commands);
      const kept: Kept = { drawing: drawingId, tileSet, log, isHintOffered, at: nowMillis() };
      const isNew = storage.getItem(key) === null;
      saveItem(storage, key, JSON.stringify(kept));
      if (isNew) removeOldDrafts();
    },
    remove: () => storage.removeItem(key),
  };
}

function removeOldDrafts(): void {
  const drafts = keysIn(storage, prefix);
  if (drafts.length <= maxDrafts) return;
  const dated = drafts.map((key) => ({ key, at: timeOf(storage.getItem(key)) }));
  for (const { key } of dated.sort((one, other) => other.at - one.at).slice(maxDrafts)) {
    storage.removeItem(key);
  }
}

function timeOf(text: string | null): number {
  try {
    return (JSON.parse(text ?? 'null') as Kept | null)?.at ?? 0;
  } catch {
    return 0;
  }
}
