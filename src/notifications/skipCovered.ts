let uncover = (): void => {};

/** Makes the buttons under a banner inert, so that keys skip them. Returns a function that enables them again. */
export function skipCovered(card: HTMLElement): () => void {
  // A banner that this one replaces may still be leaving.
  uncover();
  // The card's final position, since it may still be moving.
  const edge = card.offsetParent!.getBoundingClientRect().top + card.offsetTop + card.offsetHeight;
  const controls = document.querySelectorAll<HTMLElement>(
    '[data-route]:not([aria-hidden]) :is(button, a, input)',
  );
  const covered = [...controls].filter((control) => {
    const { top, height } = control.getBoundingClientRect();
    const middle = top + height / 2;
    return middle > 0 && middle < edge && !control.inert && control !== document.activeElement;
  });
  for (const control of covered) control.inert = true;
  const release = () => {
    for (const control of covered.splice(0)) control.inert = false;
  };
  uncover = release;
  return release;
}
