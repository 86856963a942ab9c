import type { Observable } from 'rxjs';
import { canReach, watchConnectivity } from '../../device/Connectivity';
import type { ConnectivityWatcher } from '../../registry/contracts/ConnectivityWatcher';
import { settings } from '../../settings';
import { Disposer } from '../../state/Disposer';
import { AppPopup } from '../../ui/overlays/AppPopup';
import type { Overlay } from '../../ui/overlays/overlays';
import { showPopup } from '../../ui/overlays/showPopup';
import { showToast } from '../../ui/overlays/toasts';
import { preloadPictures } from '../../ui/pictures/picture';

const maxPopups = 2;

/** Tells the player that the connection is lost, at most twice for each start of the app. */
export class InternetWatcher implements ConnectivityWatcher {
  private readonly resources = new Disposer();
  private popupsShown = 0;
  private popup: Overlay | undefined;
  private isBackendConnected = false;
  connected = true;

  constructor(connection: Observable<boolean>) {
    this.resources.add(
      connection.subscribe((isUp) => {
        this.isBackendConnected = isUp;
        if (!isUp) return;
        // The popup's message isn't true any more.
        this.popup?.close();
        // Loaded ahead, since it can't be loaded while offline.
        this.resources.after(5000, () => void preloadPictures(['popup_nointernet']));
      }),
    );
    this.resources.add(watchConnectivity(() => void this.onChange()));
  }

  /**
   * On a slow connection the request may wait behind those of the first screens. After its timeout the backend's
   * connection decides.
   */
  async checkInternet(): Promise<void> {
    this.connected = (await canReach(settings.lookUpAddress)) ?? this.isBackendConnected;
  }

  close(): void {
    this.resources.dispose();
  }

  private onChange(): void {
    if (this.popupsShown >= maxPopups && !this.popup) return;
    this.resources.after(1000, async () => {
      await this.checkInternet();
      if (this.connected) this.popup?.close();
      this.maybeShowNoInternet();
    });
  }

  private maybeShowNoInternet(): void {
    if (this.connected || this.popup || this.popupsShown >= maxPopups) return;
    void this.showNoInternet('first');
  }

  private async showNoInternet(showing: 'first' | 'second'): Promise<void> {
    this.popupsShown += 1;
    this.popup = showPopup(
      <AppPopup
        title="No Internet"
        message="Connection lost! Please check your internet & try again"
        image="popup_nointernet"
        isBadgeBare
        buttonLabel="Try Again"
        height={240}
      />,
      { over: 'app', back: 'stay' },
    );
    await this.popup.closed;
    this.popup = undefined;
    if (showing === 'first') this.resources.after(5000, () => void this.checkAgain(showing));
    else await this.checkAgain(showing);
  }

  private async checkAgain(showing: 'first' | 'second'): Promise<void> {
    await this.checkInternet();
    // Another change of the network may have opened the popup again.
    if (this.connected || this.popup || this.resources.disposed) return;
    if (showing === 'first' && this.popupsShown < maxPopups) await this.showNoInternet('second');
    else {
      showToast('No Internet connection.You may encounter issues while trying to send or receive turns!', {
        background: '#0c59c6',
        textColor: '#fff',
        icon: <NoSignalIcon />,
      });
    }
  }
}

function NoSignalIcon() {
  return (
    <svg viewBox="-5 -5 34 34" fill="none" stroke="#6a1092" strokeWidth="2.5" aria-hidden="true">
      <circle cx="12" cy="12" r="17" fill="#fff" stroke="none" />
      <path d="M3 9a13 13 0 0 1 18 0M6.5 13a8 8 0 0 1 11 0M4 3l16 17" strokeLinecap="round" />
      <circle cx="12" cy="18" r="1.5" fill="#6a1092" stroke="none" />
    </svg>
  );
}
