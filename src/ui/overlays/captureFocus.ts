import { inFrameAfter } from '../../state/waits';
import { disableSiblings } from './disableSiblings';

const nextFrames = 50;

/**
 * Gives a layer that has come up the focus, a name to be announced by, and the keys, which leave what it covers.
 * Returns a function to give it all back.
 */
export function captureFocus(layer: HTMLElement): () => void {
  const before = document.activeElement;
  const ownName = layer.ariaLabel;
  const page = layer.closest<HTMLElement>('[data-route]');
  let uncover = () => {};
  // Moving the focus works out the whole page: together with the layer's first frame it would hold both up.
  const cancel = inFrameAfter(nextFrames, () => {
    takeName(layer);
    // First the focus: what holds it can't be hidden.
    if (!layer.contains(document.activeElement)) layer.focus({ preventScroll: true });
    uncover = disableSiblings(layer);
  });
  return () => {
    cancel();
    uncover();
    // What stays there may soon say something else.
    layer.ariaLabel = ownName;
    inFrameAfter(nextFrames, () => giveFocusBack(layer, before, page));
  };
}

/** Gives a layer or page the name that it is announced by when it gets the focus. */
export function takeName(layer: HTMLElement): void {
  layer.ariaLabel ||= titleOf(layer);
  // Only what is something can have a name.
  if (layer.localName === 'div' && !layer.hasAttribute('role')) layer.setAttribute('role', 'group');
  layer.tabIndex = -1;
}

/** Its first heading, whose words may be a picture, or the name of what it consists of. */
function titleOf(layer: HTMLElement): string | null {
  const heading = layer.querySelector('h1, h2, h3, legend');
  const image = heading?.querySelector<HTMLImageElement>('img:not([alt=""])');
  return heading?.textContent || image?.alt || layer.querySelector('section')?.ariaLabel || null;
}

/** To the page as a whole where the former place is gone or covered; unless something else has taken it by now. */
function giveFocusBack(layer: HTMLElement, before: Element | null, page: HTMLElement | null): void {
  const now = document.activeElement;
  if (now && now !== document.body && !layer.contains(now)) return;
  if (before instanceof HTMLElement) before.focus({ preventScroll: true });
  if (!page || (before !== document.body && document.activeElement === before)) return;
  takeName(page);
  page.focus({ preventScroll: true });
}
