import { inFrameAfter } from '../../state/waits';
import { coverSiblings } from './coverSiblings';

const nextFrames = 50;

/**
 * Gives a layer that has come up the focus, a name to be announced by, and the keys, which leave what it covers.
 * Answers how to give it all back.
 */
export function takeOver(layer: HTMLElement): () => void {
  const before = document.activeElement;
  let uncover = () => {};
  // Moving the focus works out the whole page: together with the layer's first frame it would hold both up.
  const cancel = inFrameAfter(nextFrames, () => {
    takeName(layer);
    // First the focus: what holds it can't be hidden.
    if (!layer.contains(document.activeElement)) layer.focus({ preventScroll: true });
    uncover = coverSiblings(layer);
  });
  return () => {
    cancel();
    uncover();
    inFrameAfter(nextFrames, () => giveFocusBack(layer, before));
  };
}

/** What a layer or page is announced by when it gets the focus. */
export function takeName(layer: HTMLElement): void {
  layer.ariaLabel ??= layer.querySelector('h1, h2, h3')?.textContent ?? null;
  layer.tabIndex = -1;
}

/** Unless something else has taken it by now. */
function giveFocusBack(layer: HTMLElement, before: Element | null): void {
  const now = document.activeElement;
  const isFree = !now || now === document.body || layer.contains(now);
  if (isFree && before instanceof HTMLElement && before.isConnected) before.focus({ preventScroll: true });
}
