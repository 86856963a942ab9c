/** When each page, popup and other layer has appeared, in milliseconds. */
const appearances = new WeakMap<Element, number>();

export const noteAppearance = (layer: Element) => void appearances.set(layer, performance.now());

/** True if what the element is part of was not there yet at this time. */
export function hasAppearedSince(time: number, element: Element | null): boolean {
  if (!element) return false;
  return (appearances.get(element) ?? 0) > time || hasAppearedSince(time, element.parentElement);
}
