import type { ReactNode } from 'react';
import type { Subscription } from 'rxjs';
import { elementOf, type Target } from './motion/play';
import { appNavigator } from './navigation/Navigator';
import { type Overlay, openOverlay } from './overlays/overlays';

let current: Overlay | undefined;
let pages: Subscription | undefined;

/**
 * Shows a coach mark over the page, one at a time. The content places itself, usually by `globalOffsetOf`.
 * Nothing happens when the element that it explains isn't on screen.
 */
export function showCoachOverlay(content: ReactNode, about: Target): void {
  if (!elementOf(about)) return;
  hideCoachOverlay();
  current = openOverlay(content, { back: 'pass' });
  // Whoever goes on to another page has understood.
  const page = appNavigator.top?.key;
  pages = appNavigator.stack.subscribe(() => {
    if (appNavigator.top?.key !== page) hideCoachOverlay();
  });
}

export function hideCoachOverlay(): void {
  pages?.unsubscribe();
  current?.close();
  current = undefined;
}

/** The upper left corner of an element on the stage, in screen pixels; 0, 0 when it isn't there. */
export function globalOffsetOf(target: Target): { x: number; y: number } {
  const element = elementOf(target);
  if (!element) return { x: 0, y: 0 };
  const { x, y } = element.getBoundingClientRect();
  const stage = element.closest('[data-stage]')?.getBoundingClientRect();
  return { x: x - (stage?.x ?? 0), y: y - (stage?.y ?? 0) };
}
