import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';

/**
 * Closes the game. Browsers often don't let a page close itself, so they return to the one that the player came from.
 * On iPhones, and where there is no such page, the game stays open.
 */
export function leaveGame(): void {
  if (Capacitor.isNativePlatform()) return void App.exitApp().catch(() => {});
  window.close();
  // `RootView` has added an entry of its own.
  history.go(-2);
}
