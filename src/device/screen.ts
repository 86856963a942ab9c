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

/** Uncovers the first screen, once; until then the launch picture stays. */
export function releaseLaunchSplash(): void {
  const launch = document.getElementById('launch');
  if (!launch || launch.classList.contains('leaving')) return;
  launch.classList.add('leaving');
  setTimeout(() => launch.remove(), 300);
  if (Capacitor.isNativePlatform()) void SplashScreen.hide();
}

/** Start-up failed: the launch picture says so and offers another try. */
export function showLaunchFailure(retry: () => void): void {
  const launch = document.getElementById('launch');
  if (!launch) return;
  launch.setAttribute('role', 'alert');
  const message = document.createElement('span');
  message.textContent = 'The game could not start.';
  const button = document.createElement('button');
  button.textContent = 'Try Again';
  button.addEventListener('click', retry);
  launch.replaceChildren(message, button);
}
