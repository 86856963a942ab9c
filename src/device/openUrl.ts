import { Browser } from '@capacitor/browser';
import { Capacitor } from '@capacitor/core';
import { firstValueFrom, fromEvent, map, merge, race, timer } from 'rxjs';

/** Milliseconds in which another app opens. */
const appTimeout = 1500;

/** Returns whether another app has opened. Nothing reports that, but the page then loses its focus. */
function playerLeaves(): Promise<boolean> {
  const left = merge(fromEvent(window, 'blur'), fromEvent(document, 'visibilitychange'));
  return firstValueFrom(race(left.pipe(map(() => true)), timer(appTimeout).pipe(map(() => false))));
}

/**
 * Opens an address: a web page, an e-mail or another app. `external` opens a web page outside of the game. Returns
 * false if the device can't open it.
 */
export async function openUrl(address: string, external = false): Promise<boolean> {
  try {
    const url = new URL(address, location.href);
    const isPage = url.protocol === 'https:' || url.protocol === 'http:';
    if (Capacitor.isNativePlatform()) {
      if (isPage && !external) {
        await Browser.open({ url: url.href });
        return true;
      }
      const leaves = playerLeaves();
      window.open(url.href, '_system');
      return isPage || (await leaves);
    }
    if (url.protocol === 'mailto:') {
      const leaves = playerLeaves();
      location.assign(url.href);
      return await leaves;
    }
    // Browsers don't report whether an app for another kind of link exists.
    return isPage && window.open(url.href, '_blank') !== null;
  } catch (error) {
    console.error(`${address} cannot be opened`, error);
    return false;
  }
}
