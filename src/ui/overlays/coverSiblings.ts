const covers = new WeakMap<Element, number>();

function count(element: Element, change: 1 | -1): void {
  const now = (covers.get(element) ?? 0) + change;
  covers.set(element, now);
  element.ariaHidden = now > 0 ? 'true' : null;
}

/**
 * Keeps keyboards and screen readers away from what lies below a popup; answers how to let them back. Not by
 * `inert`: that works out the style of the whole page anew, just when the popup comes up.
 */
export function coverSiblings(popup: HTMLElement): () => void {
  const below: Element[] = [];
  for (let at = popup.previousElementSibling; at; at = at.previousElementSibling) below.push(at);
  const keepFocus = ({ target }: FocusEvent) => {
    if (below.some((element) => element.contains(target as Node))) popup.focus({ preventScroll: true });
  };
  for (const element of below) count(element, 1);
  document.addEventListener('focusin', keepFocus);
  return () => {
    document.removeEventListener('focusin', keepFocus);
    for (const element of below) count(element, -1);
  };
}
