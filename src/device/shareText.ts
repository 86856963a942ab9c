import { Share } from '@capacitor/share';
import { copyText } from './copyText';

export type ShareOutcome = 'shared' | 'copied' | 'dismissed';

/**
 * Loads the code for sharing ahead of time. Loaded only after a tap, sharing would fail: browsers allow it only
 * shortly after the tap.
 */
export function prepareSharing(): void {
  Share.canShare().catch(() => {});
}

/** Offers a text to the device's other apps, or copies it if that isn't possible. Fails if neither works. */
export async function shareText(text: string): Promise<ShareOutcome> {
  if ((await Share.canShare()).value) {
    try {
      await Share.share({ text });
      return 'shared';
    } catch (error) {
      if (isDismissal(error)) return 'dismissed';
      throw error;
    }
  }
  await copyText(text);
  return 'copied';
}

/** True if the player has closed the share sheet, or has tapped again while it was opening. */
export const isDismissal = (error: unknown) =>
  error instanceof Error &&
  (['AbortError', 'InvalidStateError'].includes(error.name) || /cancel|in progress/i.test(error.message));
