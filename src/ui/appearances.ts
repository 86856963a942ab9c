/** When each page, popup and other layer has appeared, in milliseconds. */
const appearances = new WeakMap<Element, number>();

export const noteAppearance = (layer: Element) => void appearances.set(layer, performance.now());

/** Returns when the newest of the layers around the element has appeared. */
export function appearanceOf(element: Element | null): number {
  if (!element) return 0;
  return Math.max(appearances.get(element) ?? 0, appearanceOf(element.parentElement));
}
