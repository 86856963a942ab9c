/** Keys go past the buttons that lie under a card, until what is answered is called. */
export function skipCovered(card: HTMLElement): () => void {
  // Where it will rest: it may still be on its way.
  const edge = card.offsetParent!.getBoundingClientRect().top + card.offsetTop + card.offsetHeight;
  const covered = [...document.querySelectorAll<HTMLElement>('[data-route] :is(button, a, input)')].filter(
    (control) => {
      const { top, height } = control.getBoundingClientRect();
      const middle = top + height / 2;
      return middle > 0 && middle < edge && !control.inert && control !== document.activeElement;
    },
  );
  for (const control of covered) control.inert = true;
  return () => {
    for (const control of covered) control.inert = false;
  };
}
