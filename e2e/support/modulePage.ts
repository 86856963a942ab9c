import type { Page } from 'playwright-core';
import { createServer } from 'vite';
import { launchBrowser } from './launchBrowser';

export interface ModulePage {
  readonly page: Page;
  close(): Promise<void>;
}

/**
 * Opens an empty page in Chromium that runs one of our modules, to test a part without the whole game. Prints the
 * page's errors except for `expectedError`, which the test provokes.
 */
export async function openModulePage(module: string, expectedError?: string): Promise<ModulePage> {
  const server = await createServer({
    logLevel: 'error',
    // Servers that run at the same time need separate caches.
    cacheDir: `.cache/module-page/${process.env.VITEST_POOL_ID}`,
    server: { port: 0, hmr: false, watch: null },
    optimizeDeps: {
      noDiscovery: true,
      include: [
        'rxjs',
        'perfect-freehand',
        'react',
        'react-dom/client',
        'react/jsx-dev-runtime',
        '@capacitor/core',
      ],
    },
  });
  await server.listen();
  const browser = await launchBrowser();
  const close = async () => {
    await browser.close();
    await server.close();
  };
  try {
    const page = await browser.newPage({ viewport: { width: 390, height: 844 }, hasTouch: true });
    page.on('pageerror', (error) => {
      if (error.message !== expectedError) console.error(error);
    });
    const address = server.resolvedUrls?.local[0] ?? '';
    const body = `<!doctype html><body><script type="module" src="${module}"></script>`;
    await page.route(`${address}bare`, (route) => route.fulfill({ contentType: 'text/html', body }));
    await page.goto(`${address}bare`, { waitUntil: 'load' });
    return { page, close };
  } catch (error) {
    await close();
    throw error;
  }
}
