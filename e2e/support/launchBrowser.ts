import { existsSync } from 'node:fs';
import { type Browser, chromium } from 'playwright-core';

/** Starts the browser named in `CHROMIUM`, Debian's Chromium, or else this computer's Chrome or Edge. */
export async function launchBrowser(args: string[] = []): Promise<Browser> {
  const executablePath = process.env.CHROMIUM || ['/usr/bin/chromium'].find(existsSync);
  if (executablePath) return chromium.launch({ executablePath, args });
  for (const channel of ['chrome', 'msedge']) {
    const browser = await chromium.launch({ channel, args }).catch(() => undefined);
    if (browser) return browser;
  }
  throw new Error(
    'No browser to play in: install Chromium, Chrome or Edge, or name its program in CHROMIUM.',
  );
}
