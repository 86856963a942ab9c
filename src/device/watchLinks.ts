import { App } from '@capacitor/app';

/** Calls `onLink` for the link that has opened the game, and on phones also for those opened while it runs. */
export function watchLinks(onLink: (link: URL) => void): void {
  const page = new URL(location.href);
  if (page.pathname !== '/') {
    // Removes the link from the address, so that reloading the page doesn't follow it again.
    history.replaceState(history.state, '', '/');
    onLink(page);
  }
  void App.addListener('appUrlOpen', ({ url }) => {
    const link = readLink(url);
    if (link) onLink(link);
  });
}

/** Supported phones have no `URL.canParse` yet. */
export function readLink(text: string): URL | undefined {
  try {
    return new URL(text);
  } catch {
    return undefined;
  }
}
