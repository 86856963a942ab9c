import { Subject } from 'rxjs';
import type {
  InAppNotification,
  InAppNotificationService,
} from '../registry/contracts/InAppNotificationService';
import { Disposer } from '../state/Disposer';
import type { Overlay } from '../ui/overlays/overlays';

/** Puts the banner on the screen; nothing when there is no reason to show one any more. */
export type OpenBanner = (
  notification: InAppNotification,
  isLatest: () => boolean,
) => Promise<Overlay | undefined>;

/** Decides whether a banner is shown; what it says and how it looks arrives with the first one. */
export class InAppNotifications implements InAppNotificationService {
  readonly bannerEvents = new Subject<InAppNotification>();
  private readonly resources = new Disposer();
  private isEnabled = false;
  private held: InAppNotification[] | undefined;
  private shown: Overlay | undefined;
  private latest: InAppNotification | undefined;

  constructor(private readonly openBanner: OpenBanner) {
    this.resources.add(
      this.bannerEvents.subscribe((notification) => {
        if (this.held) this.held.push(notification);
        else void this.show(notification);
      }),
    );
  }

  close(): void {
    this.resources.dispose();
    this.dismissBanner();
  }

  enableBanners(): void {
    this.isEnabled = true;
  }

  clearPendingBanners(): void {
    this.held = [];
  }

  showPendingBanner(): void {
    const newest = this.held?.at(-1);
    this.held = undefined;
    if (newest) void this.show(newest);
  }

  dismissBanner(): void {
    // Nor does one appear that is still being prepared.
    this.latest = undefined;
    this.shown?.close();
    this.shown = undefined;
  }

  private async show(notification: InAppNotification): Promise<void> {
    if (!this.isEnabled) return;
    this.dismissBanner();
    this.latest = notification;
    try {
      const isLatest = () => this.latest === notification && !this.resources.disposed;
      const banner = await this.openBanner(notification, isLatest);
      if (isLatest()) this.shown = banner;
      else banner?.close();
    } catch (error) {
      // A banner is no reason to disturb anybody.
      console.error('A banner cannot be shown', error);
    }
  }
}
