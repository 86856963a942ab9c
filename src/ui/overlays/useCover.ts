import { type RefObject, useEffect, useRef } from 'react';
import { captureFocus } from './captureFocus';

/** For a layer that takes its page over without being a popup, as long as it is `open`. */
export function useCover<Layer extends HTMLElement>(open = true): RefObject<Layer | null> {
  const layer = useRef<Layer>(null);
  useEffect(() => (open && layer.current ? captureFocus(layer.current) : undefined), [open]);
  return layer;
}
