import { useEffect, useState } from 'react';
import { steadyHeight } from './steadyHeight';

/** Below that it is only a bar of the browser that has come or gone. */
const lowestKeyboard = 100;

/** How much of the stage the phone's keyboard covers or cuts off, in screen pixels. */
export function keyboardHeight(): number {
  const view = window.visualViewport;
  // Two fingers that enlarge the page leave less of it in sight, but no keyboard does that.
  const height = steadyHeight() - (view ? view.height * view.scale : window.innerHeight);
  return height > lowestKeyboard ? height : 0;
}

export function useKeyboardHeight(): number {
  const [height, setHeight] = useState(keyboardHeight);
  useEffect(() => {
    const windows = [window, window.visualViewport];
    const take = () => {
      setHeight(keyboardHeight());
      // The page makes room by itself; browsers would push it up on top of that.
      window.scrollTo(0, 0);
    };
    for (const resized of windows) resized?.addEventListener('resize', take);
    return () => {
      for (const resized of windows) resized?.removeEventListener('resize', take);
    };
  }, []);
  return height;
}
