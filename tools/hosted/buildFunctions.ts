import { cpSync, readFileSync, writeFileSync } from 'node:fs';
import { build } from 'vite';
import type { HostedSettings } from '../../src/backend/hosted/hostedSettings.ts';

const drawings = 'assets/data/generated/drawings.json';

/** What the functions have to know of the project that they are made for. */
const placeOf = (settings: HostedSettings | undefined, isForContract: boolean) => ({
  region: settings?.region ?? 'us-central1',
  databaseRegion: /\.([\w-]+)\.firebasedatabase\.app/.exec(settings?.database ?? '')?.[1] ?? 'us-central1',
  isAttested: Boolean(settings?.attestationKey),
  isForContract,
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
      ssr: 'server/hosted/index.ts',
      // Files beside the code are found by the same way as here.
      outDir: `${folder}/server/hosted`,
      emptyOutDir: true,
      target: 'node22',
      rolldownOptions: { external: [/^firebase-(admin|functions)/], output: { entryFileNames: 'index.js' } },
    },
  });
  cpSync(drawings, `${folder}/${drawings}`);
  const { devDependencies } = JSON.parse(readFileSync('package.json', 'utf8'));
  const list = {
    private: true,
    type: 'module',
    main: 'server/hosted/index.js',
    engines: { node: '22' },
    dependencies: {
      'firebase-admin': devDependencies['firebase-admin'],
      'firebase-functions': devDependencies['firebase-functions'],
    },
  };
  writeFileSync(`${folder}/package.json`, `${JSON.stringify(list, null, 2)}\n`);
}
