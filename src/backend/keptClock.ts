import { nowMillis, phoneMillis, setClockAhead } from './clock';
import { type KeyValueStorage, saveItem } from './storage';

const key = 'backend.clockAhead';

/** Uses the clock difference of the last connection until the first new one. */
export function recallClock(storage: KeyValueStorage): void {
  const ahead = storage.getItem(key);
  if (ahead !== null) setClockAhead(Number(ahead));
}

/**
 * Updates the clock difference. Called after each connection and each ping, since the phone's clock may be changed at
 * any time. Differences within the uncertainty of the measurement are ignored, or the time would jump back and forth.
 */
export function learnClock(storage: KeyValueStorage, ahead: number, uncertainty = 0): void {
  if (Math.abs(ahead - (nowMillis() - phoneMillis())) <= uncertainty) return;
  setClockAhead(ahead);
  saveItem(storage, key, String(ahead));
}
