import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import type { Release } from '../state/Disposer';

let isTaken = false;

/** The link that opened the game, answered once per start. */
export async function takeLaunchLink(): Promise<URL | undefined> {
  if (isTaken) return undefined;
  isTaken = true;
  if (Capacitor.isNativePlatform()) {
    const opened = await App.getLaunchUrl().catch(() => undefined);
    return opened && readLink(opened.url);
  }
  const link = new URL(location.href);
  // Loading the page again must not follow the link again.
  if (link.pathname !== '/') history.replaceState(history.state, '', '/');
  return link;
}

/** Links that reach the running game. */
export function watchLinks(onLink: (link: URL) => void): Release {
  const handle = App.addListener('appUrlOpen', ({ url }) => {
    const link = readLink(url);
    if (link) onLink(link);
  });
  return () => void handle.then((listener) => listener.remove());
}

/** `URL.canParse` is younger than some phones. */
export function readLink(text: string): URL | undefined {
  try {
    return new URL(text);
  } catch {
    return undefined;
  }
}
