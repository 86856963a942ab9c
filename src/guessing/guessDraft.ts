import { nowMillis } from '../backend/clock';
import { browserStorage, keysIn, saveItem } from '../backend/storage';
import { packGuessLog, unpackGuessLog } from '../records/guessLog';
import type { Release } from '../state/Disposer';
import { seizeTabLock } from '../state/tabLocks';
import type { BegunGuess, GuessDraft } from './GuessPlay';

interface Kept {
  readonly drawing: string;
  readonly tileSet: string;
  readonly log: string;
  readonly isHintOffered?: boolean;
  /** When the last move was made. Drafts of older versions lack it. */
  readonly at?: number;
}

export interface SavedGuess extends GuessDraft {
  /** Each guess offers one hint for watching an ad. */
  readonly isHintOffered: boolean;
  endHintOffer(): void;
  /** Called by the page that shows the guess. `onLost` runs when the guess is opened in another tab instead. */
  hold(onLost: () => void): Release;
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
  let latest: BegunGuess | undefined;
  let isHintOffered = true;
  // True after another tab has opened the guess. This one must not overwrite or delete what that one saves.
  let isLost = false;
  const write = () => {
    if (!latest || isLost) return;
    const { tileSet = '', commands } = latest;
    const log = packGuessLog(commands);
    const kept: Kept = { drawing: drawingId, tileSet, log, isHintOffered, at: nowMillis() };
    const isNew = storage.getItem(key) === null;
    saveItem(storage, key, JSON.stringify(kept));
    if (isNew) removeOldDrafts();
  };
  return {
    get isHintOffered() {
      return isHintOffered;
    },
    endHintOffer() {
      isHintOffered = false;
      write();
    },
    hold: (onLost) =>
      seizeTabLock(key, () => {
        isLost = true;
        onLost();
      }),
    read() {
      try {
        const kept = JSON.parse(storage.getItem(key) ?? 'null') as Kept | null;
        if (kept?.drawing !== drawingId) return undefined;
        isHintOffered = kept.isHintOffered ?? true;
        latest = { tileSet: kept.tileSet, commands: unpackGuessLog(kept.log) };
        return latest;
      } catch (error) {
        console.error('An unfinished guess cannot be read', error);
        return undefined;
      }
    },
    save(guess) {
      latest = guess;
      write();
    },
    remove: () => {
      latest = undefined;
      if (!isLost) storage.removeItem(key);
    },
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
