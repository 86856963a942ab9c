import { Capacitor } from '@capacitor/core';

/** Only a phone's store takes reviews inside the game. */
export const canReviewInApp = (): boolean => Capacitor.isNativePlatform();

export async function requestReview(): Promise<void> {
  const { InAppReview } = await import('@capacitor-community/in-app-review');
  await InAppReview.requestReview();
}
