import { useCallback, useRef, useState } from 'react';
import { browserStorage, saveItem } from '../backend/storage';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';

const storage = browserStorage();
const keyOf = (place: string) => `unsent.${service(OwnPlayer).playerId}.${place}`;

function read<Value>(place: string): Value | undefined {
  try {
    return (JSON.parse(storage.getItem(keyOf(place)) ?? 'null') as Value | null) ?? undefined;
  } catch (error) {
    console.error(`What was entered in ${place} cannot be read`, error);
    return undefined;
  }
}

/** Call this when the input has been sent. */
export const removeUnsent = (place: string): void => storage.removeItem(keyOf(place));

/**
 * Like `useState` for what a player enters: it is there again when the player comes back, even if the phone has closed
 * the game meanwhile. Setting `empty` removes it. `place` names the form, and what it belongs to.
 */
export function useUnsent<Value extends string | object>(
  place: string,
  empty: Value,
): [Value, (change: Value | ((before: Value) => Value)) => void] {
  const [value, setValue] = useState(() => read<Value>(place) ?? empty);
  const latest = useRef(value);
  const change = useCallback(
    (change: Value | ((before: Value) => Value)) => {
      const next = typeof change === 'function' ? change(latest.current) : change;
      latest.current = next;
      setValue(next);
      if (next === empty) removeUnsent(place);
      else saveItem(storage, keyOf(place), JSON.stringify(next));
    },
    [place, empty],
  );
  return [value, change];
}
