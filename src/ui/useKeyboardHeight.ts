import { useEffect, useState } from 'react';
import { steadyHeight } from './steadyHeight';

/** A smaller difference is only a browser bar that has appeared or disappeared. */
const lowestKeyboard = 100;

/** Returns how much of the stage the phone's keyboard covers or cuts off, in screen pixels. */
export function keyboardHeight(): number {
  const view = window.visualViewport;
  // Multiplied by the zoom, since pinching also reduces the visible height.
  const height = steadyHeight() - (view ? view.height * view.scale : window.innerHeight);
  return height > lowestKeyboard ? height : 0;
}

export function useKeyboardHeight(): number {
  const [height, setHeight] = useState(keyboardHeight);
  useEffect(() => {
    const windows = [window, window.visualViewport];
    const take = () => {
      setHeight(keyboardHeight());
      // Browsers scroll the page to show the field, but the game already makes space for the keyboard.
      window.scrollTo(0, 0);
    };
    for (const resized of windows) resized?.addEventListener('resize', take);
    return () => {
      for (const resized of windows) resized?.removeEventListener('resize', take);
    };
  }, []);
  return height;
}
