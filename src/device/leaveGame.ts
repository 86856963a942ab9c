import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';

let isLeaving = false;
/** True after `leaveGame` until the next tap. Then Back is the browser's own, which may close the page. */
export const isLeavingGame = (): boolean => isLeaving;

/**
 * Closes the game. Browsers often don't let a page close itself, so they return to the one that the player came from.
 * On iPhones, and where there is no such page, the game stays open.
 */
export function leaveGame(): void {
  if (Capacitor.isNativePlatform()) return void App.exitApp().catch(() => {});
  isLeaving = true;
  const stay = () => {
    isLeaving = false;
  };
  window.addEventListener('click', stay, { capture: true, once: true });
  window.close();
  // `RootView` has added an entry of its own. If it is the only other one, the browser's next Back closes the tab.
  history.go(-Math.min(history.length - 1, 2));
}
