import { Browser } from '@capacitor/browser';
import { Capacitor } from '@capacitor/core';
import { firstValueFrom, fromEvent, map, merge, race, timer } from 'rxjs';

/** Milliseconds in which a mail program opens. */
const mailAppTimeout = 1500;

/** Returns whether a mail program has opened. Browsers don't report that, but the page then loses its focus. */
function playerLeaves(): Promise<boolean> {
  const left = merge(fromEvent(window, 'blur'), fromEvent(document, 'visibilitychange'));
  return firstValueFrom(race(left.pipe(map(() => true)), timer(mailAppTimeout).pipe(map(() => false))));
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
      if (isPage && !external) await Browser.open({ url: url.href });
      else window.open(url.href, '_system');
      return true;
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
