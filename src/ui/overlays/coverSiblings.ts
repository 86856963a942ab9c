const covers = new WeakMap<Element, number>();

function count(element: Element, change: 1 | -1): void {
  const now = (covers.get(element) ?? 0) + change;
  covers.set(element, now);
  if (element instanceof HTMLElement) element.inert = now > 0;
}

/** Keeps keyboards and screen readers away from what lies below a popup; answers how to let them back. */
export function coverSiblings(popup: Element): () => void {
  const below: Element[] = [];
  for (let at = popup.previousElementSibling; at; at = at.previousElementSibling) below.push(at);
  for (const element of below) count(element, 1);
  return () => {
    for (const element of below) count(element, -1);
  };
}
