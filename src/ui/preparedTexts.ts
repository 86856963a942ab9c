import { whenStill } from '../state/waits';
import { measureText, scaleToScreen } from './units';

/** Font sizes in design pixels, by font weight. */
export type TextSizes = Readonly<Record<number, readonly number[]>>;

const letters = 'abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789 ';

/**
 * Renders letters before a screen needs them, since a phone takes several milliseconds for each new font size. One
 * size at a time, while nothing is moving, so that no animation stutters.
 */
export async function prepareTexts(sizes: TextSizes, isWanted = () => true): Promise<void> {
  for (const [weight, each] of Object.entries(sizes)) {
    for (const size of each) {
      await whenStill();
      if (!isWanted()) return;
      measureText(letters, `${weight} ${scaleToScreen(size)}px Game`);
    }
  }
}
