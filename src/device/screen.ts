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
  if (Capacitor.isNativePlatform()) void SplashScreen.hide();
}

/** Shows on the launch picture that the game could not start, with a button to try again. */
export function showLaunchFailure(): void {
  document.getElementById('launch')?.classList.add('failed');
  if (Capacitor.isNativePlatform()) void SplashScreen.hide();
}
