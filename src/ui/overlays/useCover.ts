import { type RefObject, useEffect, useRef } from 'react';
import { captureFocus } from './captureFocus';

/** Gives the focus to a layer that covers its page without being a popup, while it is `open`. */
export function useCover<Layer extends HTMLElement>(open = true): RefObject<Layer | null> {
  const layer = useRef<Layer>(null);
  useEffect(() => (open && layer.current ? captureFocus(layer.current) : undefined), [open]);
  return layer;
}
