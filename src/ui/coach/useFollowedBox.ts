import { type RefObject, useLayoutEffect, useState } from 'react';
import { elementOf, type Target } from '../motion/play';

/** In screen pixels. */
export interface Box {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/**
 * Returns the target's box within the layer, updated every frame, so that a hint keeps pointing at an element that
 * still moves or grows. Undefined while there is no such element.
 */
export function useFollowedBox(layer: RefObject<HTMLElement | null>, target: Target): Box | undefined {
  const [box, setBox] = useState<Box>();
  useLayoutEffect(() => {
    let frame = 0;
    const follow = () => {
      const found = boxIn(layer.current, elementOf(target));
      setBox((before) => (JSON.stringify(before) === JSON.stringify(found) ? before : found));
      frame = requestAnimationFrame(follow);
    };
    follow();
    return () => cancelAnimationFrame(frame);
  }, [layer, target]);
  return box;
}

function boxIn(layer: HTMLElement | null, element: HTMLElement | undefined): Box | undefined {
  if (!layer || !element) return undefined;
  const from = layer.getBoundingClientRect();
  const { x, y, width, height } = element.getBoundingClientRect();
  return { x: x - from.x, y: y - from.y, width, height };
}
