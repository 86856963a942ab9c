import { Capacitor } from '@capacitor/core';
import { SplashScreen } from '@capacitor/splash-screen';

interface LockableOrientation {
  lock?(orientation: 'portrait-primary'): Promise<void>;
}

/** Locks the screen to portrait. Browser windows that can't be locked show the portrait stage instead. */
export function requestPortrait(): void {
  if (!Capacitor.isNativePlatform()) return;
  void (screen.orientation as LockableOrientation).lock?.('portrait-primary').catch(() => {});
}

/**
 * Removes the phone's own launch picture, since the page shows the same one. Before that, Android doesn't draw the page,
 * and whoever waits for a decoded picture waits in vain. iPhones ignore it while that picture is still appearing, so it
 * is repeated later.
 */
export function uncoverPage(): void {
  if (Capacitor.isNativePlatform()) void SplashScreen.hide();
}

let showFirstScreen = () => {};
/** Resolves when the first screen has taken the place of the launch picture. */
export const firstScreenShown = new Promise<void>((resolve) => {
  showFirstScreen = resolve;
});

/** Removes the launch picture. It stays if the game has failed to start. */
export function releaseLaunchSplash(): void {
  showFirstScreen();
  const launch = document.getElementById('launch');
  if (!launch || launch.matches('.leaving, .failed')) return;
  launch.classList.add('leaving');
  setTimeout(() => launch.remove(), 300);
  uncoverPage();
}

/** Shows on the launch picture that the game could not start, with a button to try again. */
export function showLaunchFailure(): void {
  document.getElementById('launch')?.classList.add('failed');
  uncoverPage();
}
