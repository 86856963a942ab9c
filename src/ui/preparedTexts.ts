import { whenStill } from '../state/waits';
import { measureText, scaleToScreen } from './units';

/** Sizes in design pixels, by the weight of the letters. */
export type TextSizes = Readonly<Record<number, readonly number[]>>;

const letters = 'abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789 ';

/**
 * Gets letters ready before a screen shows them: a phone needs several milliseconds for each size that is new to it.
 * One at a time, so that nothing stutters meanwhile.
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
