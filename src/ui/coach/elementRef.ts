/** Returns a ref to an element that belongs to another part of the game. It is looked up each time it is read. */
export const elementRef = (selector: string) => ({
  get current() {
    return document.querySelector<HTMLElement>(selector);
  },
});
