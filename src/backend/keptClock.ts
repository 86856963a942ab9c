import { nowMillis, phoneMillis, setClockAhead } from './clock';
import { type KeyValueStorage, saveItem } from './storage';

const key = 'backend.clockAhead';

/** Until the first connection, the backend's clock is as far ahead as it was at the last one. */
export function recallClock(storage: KeyValueStorage): void {
  const ahead = storage.getItem(key);
  if (ahead !== null) setClockAhead(Number(ahead));
}

/**
 * Each connection tells how far the backend's clock is ahead of the phone's, and each ping on it, since somebody may
 * set the phone's clock meanwhile. What may be a mere delay on the way changes nothing: time would jump to and fro.
 */
export function learnClock(storage: KeyValueStorage, ahead: number, uncertainty = 0): void {
  if (Math.abs(ahead - (nowMillis() - phoneMillis())) <= uncertainty) return;
  setClockAhead(ahead);
  saveItem(storage, key, String(ahead));
}
