import type { ReactNode } from 'react';
import type { Subscription } from 'rxjs';
import { elementOf, type Target } from './motion/play';
import { appNavigator } from './navigation/Navigator';
import { type Overlay, openOverlay } from './overlays/overlays';

let current: Overlay | undefined;
let pages: Subscription | undefined;

/**
 * Shows a hint over the page and closes the previous one. The content positions itself, usually with
 * `useFollowedBox`. Does nothing when the element that it explains isn't on screen.
 */
export function showCoachOverlay(content: ReactNode, about: Target): void {
  if (!elementOf(about)) return;
  hideCoachOverlay();
  current = openOverlay(content, { back: 'pass' });
  // A hint isn't needed any more once the player opens another page.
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
