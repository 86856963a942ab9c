import { expect, test, vi } from 'vitest';
import type { InAppNotification } from '../registry/contracts/InAppNotificationService';
import type { Overlay } from '../ui/overlays/overlays';
import { InAppNotifications } from './InAppNotifications';

const drawing = (subjectId: string): InAppNotification => ({ kind: 'drawingReceived', subjectId });

function openNotifications() {
  const seen: string[] = [];
  let arrive = () => {};
  const slow = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  const banners = new InAppNotifications(async ({ subjectId }, isLatest) => {
    if (subjectId === 'slow') await slow;
    if (!isLatest()) return undefined;
    seen.push(subjectId);
    return { close: () => seen.push(`${subjectId} goes`) } as unknown as Overlay;
  });
  const raise = (...ids: string[]) => {
    for (const id of ids) banners.bannerEvents.next(drawing(id));
  };
  return { seen, banners, raise, arrive };
}

test('one banner at a time, the latest, and none before the player is home', async () => {
  const { seen, banners, raise, arrive } = openNotifications();
  raise('early');
  banners.enableBanners();
  raise('slow', 'one');
  await vi.waitFor(() => expect(seen).toEqual(['one']));
  // The slow banner is ready now, but a newer one has replaced it.
  arrive();
  raise('two');
  await vi.waitFor(() => expect(seen).toEqual(['one', 'one goes', 'two']));
});

test('only the newest banner that was held back is shown', async () => {
  const { seen, banners, raise } = openNotifications();
  banners.enableBanners();
  banners.clearPendingBanners();
  raise('one', 'two');
  banners.showPendingBanner();
  await vi.waitFor(() => expect(seen).toEqual(['two']));
  banners.clearPendingBanners();
  banners.showPendingBanner();
  raise('three');
  await vi.waitFor(() => expect(seen).toEqual(['two', 'two goes', 'three']));
});
