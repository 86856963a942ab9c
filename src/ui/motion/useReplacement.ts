import { type RefObject, useState } from 'react';
import { flushSync } from 'react-dom';
import type { Motion } from './motions';
import { play } from './play';
import { useOnChange } from './useOnChange';

const vanish: Motion = { frames: [{ scale: '1' }, { scale: '0' }], duration: 150 };
const comeBack: Motion = { frames: [{ scale: '0' }, { scale: '1' }], duration: 300 };

/** Returns the value to show in the element, which vanishes for a moment and comes back with a new one. */
export function useReplacement<Value>(element: RefObject<HTMLElement | null>, value: Value): Value {
  const [shown, setShown] = useState(value);
  useOnChange(value, async () => {
    await play(element, vanish);
    flushSync(() => setShown(value));
    void play(element, comeBack);
  });
  return shown;
}
