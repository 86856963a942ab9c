/** The window's height without the effect of an open keyboard. */
let kept: number | undefined;
export const steadyHeight = (): number => kept ?? window.innerHeight;

const isTextField = (target: EventTarget | null) =>
  target instanceof HTMLElement && target.matches('input:not([type="checkbox"]), textarea');

/**
 * Keeps the stage's size while the player types. Browsers inside other apps shorten the page when the keyboard opens;
 * the game would take that for a landscape window and shrink to a miniature.
 */
export function keepHeightWhileTyping(): void {
  const { style } = document.documentElement;
  let width = 0;
  const keep = ({ target }: FocusEvent) => {
    if (!isTextField(target) || kept !== undefined) return;
    kept = window.innerHeight;
    width = window.innerWidth;
    style.setProperty('--window-height', `${kept}px`);
    // A tablet's window is wider than high while the keyboard is open, and would get the narrow stage of such windows.
    style.setProperty(
      '--stage-width',
      getComputedStyle(document.documentElement).getPropertyValue('--stage-width'),
    );
  };
  const release = () => {
    const isTurned = window.innerWidth !== width;
    if (kept === undefined || (isTextField(document.activeElement) && !isTurned)) return;
    const isStale = kept !== window.innerHeight;
    kept = undefined;
    style.removeProperty('--window-height');
    style.removeProperty('--stage-width');
    // The browser may have scrolled the page to show the field.
    window.scrollTo(0, 0);
    // The window's size has really changed, so everything that was measured against the old height has to be measured
    // again.
    if (isStale) window.dispatchEvent(new Event('resize'));
  };
  document.addEventListener('focusin', keep);
  // The keyboard needs a moment to close. A resize event that comes sooner releases the height, too.
  document.addEventListener('focusout', () => setTimeout(release, 1000));
  window.addEventListener('resize', release, { capture: true });
}
