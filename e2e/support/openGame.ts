import { existsSync } from 'node:fs';
import type { Browser, BrowserContextOptions, Page } from 'playwright-core';
import type { Commits } from '../../server/documents/Commits';
import { topics } from '../../server/functions';
import { type RunningServer, startServer } from '../../server/main';
import { seededRandom } from '../../src/random';
import { launchBrowser } from './launchBrowser';

export interface OpenGame {
  readonly url: string;
  readonly server: RunningServer;
  readonly browser: Browser;
  /** Reads or changes the backend's documents, without checking access rules. */
  readonly documents: Commits['run'];
  /** Opens the game's first screen in a browser context of its own. */
  phone(options?: BrowserContextOptions): Promise<Page>;
  close(): Promise<void>;
}

export const gameDir = process.env.GAME_DIR || 'dist';

/**
 * Returns a script that gives a phone the same names, words and letters in every run. The numbers begin anew with each
 * tap, since decorations use some as well, and how many depends on the computer's speed.
 */
const fixChances = (phone: number): string => `
  const seeded = ${seededRandom};
  let [taps, next] = [0, seeded(${phone})];
  addEventListener('click', () => (next = seeded(${phone} + 100 * ++taps)), true);
  Math.random = () => next();
`;

/** Starts the built game with a backend in memory, and Chromium. There are no robots unless `moreTopics` has them. */
export async function openGame(
  moreTopics: typeof topics = [],
  browserArguments: string[] = [],
): Promise<OpenGame> {
  if (!existsSync(`${gameDir}/index.html`)) throw new Error('Build the game first: npm run build');
  const server = await startServer({ port: 0, gameDir, topics: [...topics, ...moreTopics] });
  server.services.runFirstJobs();
  const browser = await launchBrowser(browserArguments);
  let phones = 0;
  return {
    url: server.url,
    server,
    browser,
    documents: (work) => server.services.commits.run(work),
    phone: async (options) => {
      const context = await browser.newContext({
        viewport: { width: 390, height: 844 },
        hasTouch: true,
        // Granted here, or the game would ask for it after some drawings.
        permissions: ['notifications'],
        ...options,
      });
      context.setDefaultTimeout(60_000);
      await context.addInitScript({ content: fixChances(phones++) });
      const page = await context.newPage();
      page.on('pageerror', (error) => console.error('On the page:', error));
      await page.goto(server.url);
      return page;
    },
    close: async () => {
      await browser.close();
      await server.close();
    },
  };
}
