import { inFrameAfter } from '../../state/waits';
import { disableSiblings } from './disableSiblings';

const nextFrames = 50;

/** The element that had the focus before each layer opened. */
const openers = new WeakMap<Element, Element | null>();
/** Layers that will take the focus in a moment. */
const opening = new Set<Element>();

/**
 * Moves the focus to a layer that has opened, gives it an accessible name, and keeps the keyboard away from what it
 * covers. Returns a function that undoes all of it, and gives the focus back to the `opener`.
 */
export function captureFocus(layer: HTMLElement, opener: Element | null): () => void {
  openers.set(layer, opener);
  const ownName = layer.ariaLabel;
  const page = layer.closest<HTMLElement>('[data-route]');
  let uncover = () => {};
  opening.add(layer);
  // Delayed: moving the focus makes the browser lay out the whole page, which would hold up the layer's first frame.
  const cancel = inFrameAfter(nextFrames, () => {
    opening.delete(layer);
    takeName(layer);
    // The focus has to move first: an element that contains it can't be hidden from screen readers.
    if (!layer.contains(document.activeElement)) layer.focus({ preventScroll: true });
    uncover = disableSiblings(layer);
  });
  return () => {
    cancel();
    opening.delete(layer);
    uncover();
    // The element may stay and get other content, so the name is removed.
    layer.ariaLabel = ownName;
    inFrameAfter(nextFrames, () => giveFocusBack(layer, page));
  };
}

/** Gives a layer or page the accessible name that screen readers announce when it gets the focus. */
export function takeName(layer: HTMLElement): void {
  layer.ariaLabel ||= titleOf(layer);
  // Screen readers ignore the name of an element without a role.
  if (layer.localName === 'div' && !layer.hasAttribute('role')) layer.setAttribute('role', 'group');
  layer.tabIndex = -1;
}

/**
 * Returns the first heading, whose text may be an image, or the name of the first section in use. That may still be loading
 * its heading.
 */
function titleOf(layer: HTMLElement): string | null {
  const heading = layer.querySelector('h1, h2, h3, legend');
  const image = heading?.querySelector<HTMLImageElement>('img:not([alt=""])');
  return heading?.textContent || image?.alt || layer.querySelector('section:not([inert])')?.ariaLabel || null;
}

/**
 * Returns the focus to the element that had it. If that is gone or covered, the layer's page gets it, or the top one
 * if the layer lay above all pages. Does nothing if another element has the focus by now, or will have it in a moment.
 */
function giveFocusBack(layer: HTMLElement, ownPage: HTMLElement | null): void {
  if (opening.size) return;
  const now = document.activeElement;
  if (now && now !== document.body && !layer.contains(now)) return;
  for (let at = openerOf(layer); at instanceof HTMLElement && at !== document.body; at = openerOf(at)) {
    at.focus({ preventScroll: true });
    if (document.activeElement === at) return;
  }
  const page = ownPage ?? document.querySelector<HTMLElement>('[data-route]:not([aria-hidden])');
  if (!page) return;
  takeName(page);
  page.focus({ preventScroll: true });
}

/** Returns what opened the layer around an element: a sheet often closes when it opens a popup. */
function openerOf(element: Element): Element | null | undefined {
  for (let at: Element | null = element; at; at = at.parentElement)
    if (openers.has(at)) return openers.get(at);
  return null;
}
