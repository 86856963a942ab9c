/** Fills in what Safari 15 and Chrome before 120 lack, the last browsers for many phones that are still in use. */

if (!('toSorted' in Array.prototype)) {
  // Not assigned: loops over an array's keys must not come across it.
  Object.defineProperty(Array.prototype, 'toSorted', {
    configurable: true,
    writable: true,
    value<Item>(this: readonly Item[], compare?: (one: Item, other: Item) => number) {
      return [...this].sort(compare);
    },
  });
}

AbortSignal.timeout ??= (time) => {
  const controller = new AbortController();
  setTimeout(() => controller.abort(new DOMException('Timed out', 'TimeoutError')), time);
  return controller.signal;
};

// Parts of masks that components set; style sheets name the older ones too. The whole `mask` can't be filled in: Chrome
// had one for SVG only.
for (const part of ['Image', 'Position', 'Size']) {
  if (`mask${part}` in document.documentElement.style) continue;
  Object.defineProperty(CSSStyleDeclaration.prototype, `mask${part}`, {
    set(value: string) {
      Object.assign(this, { [`webkitMask${part}`]: value });
    },
  });
}
