import { Capacitor } from '@capacitor/core';
import { SplashScreen } from '@capacitor/splash-screen';

interface LockableOrientation {
  lock?(orientation: 'portrait-primary'): Promise<void>;
}

/** Asks for upright use; a browser window that can't be locked shows the portrait stage instead. */
export function requestPortrait(): void {
  if (!Capacitor.isNativePlatform()) return;
  void (screen.orientation as LockableOrientation).lock?.('portrait-primary').catch(() => {});
}

/** Uncovers the first screen, once; until then the launch picture stays. It also stays when the start has failed. */
export function releaseLaunchSplash(): void {
  const launch = document.getElementById('launch');
  if (!launch || launch.matches('.leaving, .failed')) return;
  launch.classList.add('leaving');
  setTimeout(() => launch.remove(), 300);
  if (Capacitor.isNativePlatform()) void SplashScreen.hide();
}

/** The launch picture says that the game could not start, and offers another try. */
export function showLaunchFailure(): void {
  document.getElementById('launch')?.classList.add('failed');
  if (Capacitor.isNativePlatform()) void SplashScreen.hide();
}
