import { listen } from '../../state/listen';

const covers = new WeakMap<Element, number>();

function count(element: Element, change: 1 | -1): void {
  const now = (covers.get(element) ?? 0) + change;
  covers.set(element, now);
  element.ariaHidden = now > 0 ? 'true' : null;
}

/** Returns the element, or its parts around `lit` if it contains that. */
function allBut(lit: Element | undefined, element: Element): readonly Element[] {
  if (element === lit) return [];
  if (!lit || !element.contains(lit)) return [element];
  return [...element.children].flatMap((child) => allBut(lit, child));
}

/**
 * Keeps keyboards and screen readers away from what lies below a popup, except for the `lit` element. Returns a
 * function that enables it again. Doesn't use `inert`: that makes the browser compute the styles of the whole page
 * just when the popup opens.
 */
export function disableSiblings(popup: HTMLElement, lit?: Element): () => void {
  const below: Element[] = [];
  for (let at = popup.previousElementSibling; at; at = at.previousElementSibling) {
    below.push(...allBut(lit, at));
  }
  const keepFocus = ({ target }: Pick<FocusEvent, 'target'>) => {
    if (!below.some((element) => element.contains(target as Node))) return;
    (lit?.querySelector('button') ?? popup).focus({ preventScroll: true });
  };
  keepFocus({ target: document.activeElement });
  for (const element of below) count(element, 1);
  const release = listen(document, { focusin: keepFocus });
  return () => {
    release();
    for (const element of below) count(element, -1);
  };
}
