import type { InspirationAsset } from '../records/InspirationAsset';
import { TrackingEvent } from '../records/tracking';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { service } from '../registry/services';
import { appNavigator } from '../ui/navigation/Navigator';
import type { DrawingInspirationLoader } from './DrawingInspirationLoader';

declare module '../ui/navigation/Navigator' {
  interface Routes {
    '/inspirationStore': [loader: DrawingInspirationLoader, onPicked: (asset: InspirationAsset) => void];
  }
}

/** Shows the pictures for the word being drawn. Resolves when the player has returned. */
export async function openInspirationStore(
  loader: DrawingInspirationLoader,
  onPicked: (asset: InspirationAsset) => void,
): Promise<void> {
  if (appNavigator.isOnTop('/inspirationStore')) return;
  service(AppAnalytics).logEvent(TrackingEvent.viewInspirationStore, { step: 'show' });
  await appNavigator.push('/inspirationStore', [loader, onPicked]);
}
