import { type RefObject, useEffect, useLayoutEffect, useMemo, useRef } from 'react';
import { noteAppearance } from '../appearances';
import { captureFocus } from './captureFocus';

/** Gives the focus to a layer while it is `open` and covers its page, and then back to the element that had it. */
export function useCover<Layer extends HTMLElement>(open = true): RefObject<Layer | null> {
  const layer = useRef<Layer>(null);
  // Read before the layer is on the page: its text field may take the focus at once.
  const opener = useMemo(() => (open ? document.activeElement : null), [open]);
  // Also for a layer that covers nothing, such as a banner: it may come up under a finger.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a layer that opens or closes shows something else
  useLayoutEffect(() => {
    if (layer.current) noteAppearance(layer.current);
  }, [open]);
  useEffect(() => (open && layer.current ? captureFocus(layer.current, opener) : undefined), [open, opener]);
  return layer;
}
