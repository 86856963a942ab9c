import { Browser } from '@capacitor/browser';
import { Capacitor } from '@capacitor/core';
import { firstValueFrom, fromEvent, map, merge, race, timer } from 'rxjs';

/** A mail program answers sooner than this. */
const mailAppTimeout = 1500;

/** A browser doesn't tell whether there is a mail program, but one that opens takes the player away. */
function playerLeaves(): Promise<boolean> {
  const left = merge(fromEvent(window, 'blur'), fromEvent(document, 'visibilitychange'));
  return firstValueFrom(race(left.pipe(map(() => true)), timer(mailAppTimeout).pipe(map(() => false))));
}

/**
 * Opens an address: a web page, an e-mail or another app. `external` leaves the game for it.
 * False when the device can't.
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
    // A browser doesn't tell whether there is an app for a link.
    return isPage && window.open(url.href, '_blank') !== null;
  } catch (error) {
    console.error(`${address} cannot be opened`, error);
    return false;
  }
}
