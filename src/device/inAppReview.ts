import { Capacitor } from '@capacitor/core';

/** Only the stores of phones accept reviews inside the game. */
export const canReviewInApp = (): boolean => Capacitor.isNativePlatform();

export async function requestReview(): Promise<void> {
  try {
    const { InAppReview } = await import('@capacitor-community/in-app-review');
    await InAppReview.requestReview();
  } catch (error) {
    console.warn('The store takes no review now', error);
  }
}
