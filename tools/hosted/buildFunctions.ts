import { cpSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { build } from 'vite';
import type { HostedSettings } from '../../src/backend/hosted/hostedSettings.ts';

const entry = 'server/hosted/index';

/** Files that the code reads lie beside it as they do here. */
function copyFiles(folder: string): void {
  const code = readFileSync(`${folder}/${entry}.js`, 'utf8');
  for (const [, file = ''] of code.matchAll(/new URL\("([^"]+)", import\.meta\.url\)/g)) {
    const path = join(dirname(entry), file);
    cpSync(path, join(folder, path));
  }
}

/** What the functions have to know of the project that they are made for. */
const placeOf = (settings: HostedSettings | undefined, isForContract: boolean) => ({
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

/** Puts the project's functions into one file, with a list of the packages that the project installs for them. */
export async function buildFunctions(
  folder: string,
  settings: HostedSettings | undefined,
  isForContract: boolean,
): Promise<void> {
  await build({
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    define: { __PLACE__: JSON.stringify(placeOf(settings, isForContract)) },
    ssr: { noExternal: true },
    build: {
      ssr: `${entry}.ts`,
      outDir: join(folder, dirname(entry)),
      emptyOutDir: true,
      target: 'node22',
      rolldownOptions: { external: [/^firebase-(admin|functions)/], output: { entryFileNames: 'index.js' } },
    },
  });
  copyFiles(folder);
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
}
