import { readFileSync } from 'node:fs';
import react from '@vitejs/plugin-react';
import { loadEnv } from 'vite';
import { defineConfig } from 'vitest/config';
import { readHostedSettings } from './src/backend/hosted/hostedSettings.ts';
import { launchPictureFirst } from './tools/pictures/launchPictureFirst.ts';
import { picturesPlugin } from './tools/pictures/picturesPlugin.ts';
import { compressPlugin } from './tools/run/compressPlugin.ts';
import { fetchFirstPlugin } from './tools/run/fetchFirstPlugin.ts';
import { pageFiles } from './tools/run/pageFiles.ts';

const { version } = JSON.parse(readFileSync(new URL('package.json', import.meta.url), 'utf8')) as {
  version: string;
};
const backendPort = process.env.BACKEND_PORT ?? '4174';

export default defineConfig(({ mode }) => ({
  plugins: [react(), picturesPlugin(), launchPictureFirst(), compressPlugin(), fetchFirstPlugin()],
  define: {
    __APP_VERSION__: JSON.stringify(version),
    __BUILD_TIME__: JSON.stringify(new Date().toISOString()),
    // Half a project ends the build here, not the game at the player's.
    __HOSTED__: JSON.stringify(readHostedSettings(loadEnv(mode, process.cwd())) !== undefined),
  },
  // Development servers that run side by side keep their prepared packages apart.
  cacheDir: `node_modules/.vite/${backendPort}`,
  server: {
    proxy: { '/backend': { target: `http://localhost:${backendPort}`, ws: true } },
  },
  build: {
    assetsDir: 'built',
    target: 'es2022',
    // Pictures stay files: inlined they would weigh on the first script.
    assetsInlineLimit: 0,
    rolldownOptions: {
      // On a busy computer it would warn that compressing takes long.
      checks: { bundlerTimings: false },
      output: {
        codeSplitting: { groups: [pageFiles()] },
        // Pages come while the player looks at another one: browsers may compile them whole then, not in the frame
        // that shows them first.
        postBanner: ({ isEntry, name }) =>
          isEntry || name === 'start' ? '' : '//# allFunctionsCalledOnLoad',
      },
    },
  },
  test: {
    // What is logged while a test closes has nobody left to collect it.
    disableConsoleIntercept: true,
    silent: 'passed-only',
    // Names only tests that take unusually long, not every one in a browser.
    slowTestThreshold: 120_000,
    expect: { poll: { timeout: 20_000 } },
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          include: ['{src,server,tools}/**/*.test.{ts,tsx}'],
          environment: 'node',
          setupFiles: 'tools/run/testTimeouts.ts',
          // Some play hundreds of moves, maybe on a busy computer.
          testTimeout: 120_000,
        },
      },
      {
        extends: true,
        test: {
          name: 'browser',
          include: ['e2e/**/*.e2e.ts'],
          environment: 'node',
          // Waits have limits of their own; a whole test takes long only on a busy computer.
          testTimeout: 600_000,
          hookTimeout: 180_000,
          // Each file brings a backend and a browser with up to three phones.
          maxWorkers: 4,
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
}));
