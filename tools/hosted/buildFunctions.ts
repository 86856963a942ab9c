import { execFileSync } from 'node:child_process';
import { cpSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { build, normalizePath, type Plugin } from 'vite';
import type { HostedSettings } from '../../src/backend/hosted/hostedSettings.ts';

const entry = 'server/hosted/index';

/**
 * Copies the files that the code reads at run time, since all code is bundled into one file. They keep their relative
 * paths.
 */
const bringFiles = (folder: string): Plugin => ({
  name: 'bring-files',
  enforce: 'pre',
  transform: (code, module) =>
    code.replaceAll(/(?<=new URL\(')[^']+(?=', import\.meta\.url\))/g, (file) => {
      const path = relative(process.cwd(), join(dirname(module), file));
      cpSync(path, join(folder, path));
      return normalizePath(relative(dirname(entry), path));
    }),
});

/** Values of the project that are compiled into its functions. */
const deploymentOf = (settings: HostedSettings | undefined, isForContract: boolean) => ({
  region: settings?.region ?? 'us-central1',
  databaseRegion: /\.([\w-]+)\.firebasedatabase\.app/.exec(settings?.database ?? '')?.[1] ?? 'us-central1',
  isAttested: Boolean(settings?.attestationKey),
  isForContract,
  hasRobots: process.env.HOUSE_PLAYERS !== 'off',
  project: settings && {
    projectId: settings.project,
    databaseURL: settings.database,
    storageBucket: settings.bucket,
  },
});

/** Bundles the project's functions into one file, with the list and lock file of the packages that they need. */
export async function buildFunctions(
  folder: string,
  settings: HostedSettings | undefined,
  isForContract: boolean,
): Promise<void> {
  await build({
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    plugins: [bringFiles(folder)],
    define: { __PLACE__: JSON.stringify(deploymentOf(settings, isForContract)) },
    ssr: { noExternal: true },
    build: {
      ssr: `${entry}.ts`,
      outDir: join(folder, dirname(entry)),
      emptyOutDir: true,
      target: 'node22',
      rolldownOptions: { external: [/^firebase-(admin|functions)/], output: { entryFileNames: 'index.js' } },
    },
  });
  const { devDependencies } = JSON.parse(readFileSync('package.json', 'utf8'));
  const list = {
    private: true,
    type: 'module',
    main: `${entry}.js`,
    engines: { node: '22' },
    dependencies: {
      'firebase-admin': devDependencies['firebase-admin'],
      'firebase-functions': devDependencies['firebase-functions'],
    },
  };
  writeFileSync(`${folder}/package.json`, `${JSON.stringify(list, null, 2)}\n`);
  // Every deployment gets the versions that the game is tested with: npm leaves those of this list in the lock file.
  cpSync('package-lock.json', `${folder}/package-lock.json`);
  execFileSync('npm', ['install', '--package-lock-only', '--offline', '--loglevel=error'], {
    cwd: folder,
    shell: process.platform === 'win32',
  });
}
