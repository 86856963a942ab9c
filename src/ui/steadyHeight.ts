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
    const isStale = kept !== window.innerHeight;
    kept = undefined;
    style.removeProperty('--window-height');
    // The browser may have moved the page to show the field.
    window.scrollTo(0, 0);
    // The window has changed its size for good: whoever has measured the kept one must know.
    if (isStale) window.dispatchEvent(new Event('resize'));
  };
  document.addEventListener('focusin', keep);
  // The keyboard takes a moment to leave; when it has, the window says so.
  document.addEventListener('focusout', () => setTimeout(release, 1000));
  window.addEventListener('resize', release, { capture: true });
}
