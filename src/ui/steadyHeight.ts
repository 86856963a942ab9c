/** The window's height, as if no keyboard had shortened it. */
let kept: number | undefined;
export const steadyHeight = (): number => kept ?? window.innerHeight;

const isTextField = (target: EventTarget | null) =>
  target instanceof HTMLElement && target.matches('input:not([type="checkbox"]), textarea');

/**
 * Some browsers inside other apps shorten the page when their keyboard opens. The game keeps its size then: it would
 * take the rest for a landscape window and shrink to a miniature.
 */
export function keepHeightWhileTyping(): void {
  const { style } = document.documentElement;
  let width = 0;
  const keep = ({ target }: FocusEvent) => {
    if (!isTextField(target) || kept !== undefined) return;
    kept = window.innerHeight;
    width = window.innerWidth;
    style.setProperty('--window-height', `${kept}px`);
  };
  const release = () => {
    const isTurned = window.innerWidth !== width;
    if (kept === undefined || (isTextField(document.activeElement) && !isTurned)) return;
    kept = undefined;
    style.removeProperty('--window-height');
    // The browser may have moved the page to show the field.
    window.scrollTo(0, 0);
  };
  document.addEventListener('focusin', keep);
  // The keyboard takes a moment to leave; when it has, the window says so.
  document.addEventListener('focusout', () => setTimeout(release, 1000));
  window.addEventListener('resize', release, { capture: true });
}
