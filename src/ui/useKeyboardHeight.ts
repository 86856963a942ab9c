import { useEffect, useState } from 'react';

/** Below that it is only a bar of the browser that has come or gone. */
const lowestKeyboard = 100;

function keyboardHeight(): number {
  const height = window.innerHeight - (window.visualViewport?.height ?? window.innerHeight);
  return height > lowestKeyboard ? height : 0;
}

/** How much of the page the phone's keyboard covers, in screen pixels. */
export function useKeyboardHeight(): number {
  const [height, setHeight] = useState(keyboardHeight);
  useEffect(() => {
    const view = window.visualViewport;
    const take = () => {
      setHeight(keyboardHeight());
      // The page makes room by itself; browsers would push it up on top of that.
      window.scrollTo(0, 0);
    };
    view?.addEventListener('resize', take);
    return () => view?.removeEventListener('resize', take);
  }, []);
  return height;
}
