import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import type { Release } from '../state/Disposer';

let isTaken = false;

/** Returns the link that opened the game, only on the first call after a start. */
export async function takeLaunchLink(): Promise<URL | undefined> {
  if (isTaken) return undefined;
  isTaken = true;
  if (Capacitor.isNativePlatform()) {
    const opened = await App.getLaunchUrl().catch(() => undefined);
    return opened && readLink(opened.url);
  }
  const link = new URL(location.href);
  // Removes the link from the address, so that reloading the page doesn't follow it again.
  if (link.pathname !== '/') history.replaceState(history.state, '', '/');
  return link;
}

/** Calls `onLink` for links that are opened while the game runs. */
export function watchLinks(onLink: (link: URL) => void): Release {
  const handle = App.addListener('appUrlOpen', ({ url }) => {
    const link = readLink(url);
    if (link) onLink(link);
  });
  return () => void handle.then((listener) => listener.remove());
}

/** Supported phones have no `URL.canParse` yet. */
export function readLink(text: string): URL | undefined {
  try {
    return new URL(text);
  } catch {
    return undefined;
  }
}
