import { Share } from '@capacitor/share';

export type ShareOutcome = 'shared' | 'copied' | 'dismissed';

/** Fetches what sharing needs: a browser that waits for it forgets that the player has tapped. */
export function prepareSharing(): void {
  Share.canShare().catch(() => {});
}

/** Offers a text to the device's other apps. Where there is no such offer it is copied. Fails when neither works. */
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
  await navigator.clipboard.writeText(text);
  return 'copied';
}

export const isDismissal = (error: unknown) =>
  error instanceof Error && (error.name === 'AbortError' || /cancel/i.test(error.message));
