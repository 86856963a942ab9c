import { type RefObject, startTransition, useEffect, useState } from 'react';
import type { Size } from './units';

/**
 * Returns the size of an element in screen pixels; undefined until it is laid out. What depends on it is rendered after
 * the rest of the page, in short pieces.
 */
export function useElementSize(element: RefObject<HTMLElement | null>): Size | undefined {
  const [size, setSize] = useState<Size>();
  useEffect(() => {
    const observer = new ResizeObserver(([entry]) => {
      const { clientWidth: width, clientHeight: height } = entry!.target;
      startTransition(() => setSize({ width, height }));
    });
    observer.observe(element.current!);
    return () => observer.disconnect();
  }, [element]);
  return size;
}
