import { scaleToScreen } from './units';

/** Text in frames grows at most this much. */
const largest = 1.25;
/** Design pixels of the page's text. */
const textSize = 14;

/**
 * Limits text on tiles and other frames that can't grow, since phones may enlarge all text to twice its size. CSS
 * multiplies font sizes there by `--framed-text`.
 */
export function limitFramedText(): void {
  const { body, documentElement } = document;
  const zoom = Number.parseFloat(getComputedStyle(body).fontSize) / scaleToScreen(textSize);
  if (zoom > largest) documentElement.style.setProperty('--framed-text', String(largest / zoom));
}
