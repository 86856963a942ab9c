import { distinctUntilChanged, map, skip } from 'rxjs';
import { AudioService } from '../registry/contracts/AudioService';
import { service } from '../registry/services';
import { appNavigator } from '../ui/navigation/Navigator';
import { openOverlay } from '../ui/overlays/overlays';
import { describeNotification } from './bannerKinds';
import { InAppMessageCard } from './InAppMessageCard';
import type { OpenBanner } from './InAppNotifications';

const usualTime = 10_000;

/** Shows a banner above all pages, until its time is up, the player dismisses it or another page opens. */
export const openBanner: OpenBanner = async (notification, isLatest) => {
  const banner = await describeNotification(notification);
  // A newer notification may have arrived while this banner was prepared.
  if (!banner || !isLatest()) return undefined;
  if (banner.hasSound) service(AudioService).playSound('audio/in_game_notification.mp3', 0);
  const overlay = openOverlay(
    (opened) => (
      <InAppMessageCard
        banner={banner}
        onAction={() => {
          opened.close();
          void banner.action?.();
        }}
        onDismiss={() => opened.close()}
      />
    ),
    { over: 'app', back: 'pass' },
  );
  const timer = setTimeout(() => overlay.close(), banner.duration ?? usualTime);
  const pages = appNavigator.stack
    .pipe(
      map((stack) => stack.at(-1)?.key),
      distinctUntilChanged(),
      skip(1),
    )
    .subscribe(() => overlay.close());
  const over = banner.over?.subscribe({ next: () => overlay.close(), error: () => {} });
  void overlay.closed.then(() => {
    clearTimeout(timer);
    pages.unsubscribe();
    over?.unsubscribe();
  });
  return overlay;
};
