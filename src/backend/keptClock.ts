import { setClockAhead } from './clock';
import { type KeyValueStorage, saveItem } from './storage';

const key = 'backend.clockAhead';

/** Until the first connection, the backend's clock is as far ahead as it was at the last one. */
export function recallClock(storage: KeyValueStorage): void {
  const ahead = storage.getItem(key);
  if (ahead !== null) setClockAhead(Number(ahead));
}

/** Each connection tells how far the backend's clock is ahead of the phone's. */
export function learnClock(storage: KeyValueStorage, ahead: number): void {
  setClockAhead(ahead);
  saveItem(storage, key, String(ahead));
}
