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
  // Browsers of before 2022 can't tell the height between their bars in CSS.
  const hasHeightUnit = CSS.supports('height', '100dvh');
  let width = 0;
  // A tablet's window is wider than high while the keyboard is open, and would get the narrow stage of such windows.
  let stageWidth = '';
  const keep = ({ target }: FocusEvent) => {
    if (!isTextField(target) || kept !== undefined) return;
    kept = window.innerHeight;
    width = window.innerWidth;
    stageWidth = getComputedStyle(document.documentElement).getPropertyValue('--stage-width');
  };
  const followWindow = () => {
    if (hasHeightUnit) style.removeProperty('--window-height');
    else style.setProperty('--window-height', `${window.innerHeight}px`);
  };
  const adjust = () => {
    if (kept === undefined) {
      if (!hasHeightUnit) followWindow();
      return;
    }
    const isStale = kept !== window.innerHeight;
    if (isTextField(document.activeElement) && window.innerWidth === width) {
      // Not sooner, since the browser computes the styles of the whole page after this.
      if (isStale) {
        style.setProperty('--window-height', `${kept}px`);
        style.setProperty('--stage-width', stageWidth);
      }
      return;
    }
    kept = undefined;
    followWindow();
    style.removeProperty('--stage-width');
    // The browser may have scrolled the page to show the field.
    window.scrollTo(0, 0);
    // The window's size has really changed, so everything that was measured against the old height has to be measured
    // again.
    if (isStale) window.dispatchEvent(new Event('resize'));
  };
  document.addEventListener('focusin', keep);
  // The keyboard needs a moment to close. A resize event that comes sooner gives up the height, too.
  document.addEventListener('focusout', () => setTimeout(adjust, 1000));
  window.addEventListener('resize', adjust, { capture: true });
  if (!hasHeightUnit) followWindow();
}
