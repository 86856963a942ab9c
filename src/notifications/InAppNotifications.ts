import { Subject } from 'rxjs';
import type {
  InAppNotification,
  InAppNotificationService,
} from '../registry/contracts/InAppNotificationService';
import { Disposer } from '../state/Disposer';
import type { Overlay } from '../ui/overlays/overlays';

/** Shows the banner. Returns undefined if there is no reason to show it any more. */
export type OpenBanner = (
  notification: InAppNotification,
  isLatest: () => boolean,
) => Promise<Overlay | undefined>;

/** Decides whether a banner is shown. The code for texts and views is loaded with the first one. */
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
    // Also prevents a banner that is still being prepared from showing.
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
      // Only logged: banners aren't important enough to show an error.
      console.error('A banner cannot be shown', error);
    }
  }
}
