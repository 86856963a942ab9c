import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { loadEnv } from 'vite';
import config from '../../capacitor.config';
import { readHostedSettings } from '../../src/backend/hosted/hostedSettings';
import { orStop } from '../run/orStop';
import { customizeAndroidProject, numberAndroid } from './customizeAndroidProject';
import { customizeIosProject, numberIos } from './customizeIosProject';
import { iosProjectFile } from './joinProjectIos';
import { paintPictures } from './paintPictures';
import { readHostedShell } from './readHostedShell';

/** The ad network's public app ids for tests. */
const sampleAdApps = {
  android: 'ca-app-pub-3940256099942544~3347511713',
  ios: 'ca-app-pub-3940256099942544~1458002511',
};
/** Where players update the game. Apple's store knows apps by a number that it gives them. */
const storePages = { android: `https://play.google.com/store/apps/details?id=${config.appId}`, ios: '' };
const shells = {
  android: {
    project: config.android!.path!,
    dress: customizeAndroidProject,
    number: numberAndroid,
    projectFile: 'app/google-services.json',
  },
  ios: {
    project: config.ios!.path!,
    dress: customizeIosProject,
    number: numberIos,
    projectFile: `App/App/${iosProjectFile}`,
  },
};

function run(
  command: string,
  args: readonly string[],
  settings: Readonly<Record<string, string>> = {},
): void {
  const { status } = spawnSync(command, args, {
    stdio: 'inherit',
    shell: process.platform === 'win32',
    env: { ...process.env, ...settings },
  });
  if (status !== 0) throw new Error(`${command} ${args.join(' ')} failed`);
}

/** Runs Capacitor's command line, with a newer Node.js from npm where the installed one is too old. */
function capacitor(...args: string[]): void {
  const program = ['node_modules/@capacitor/cli/bin/capacitor', ...args];
  if (Number.parseInt(process.versions.node, 10) >= 22) run('node', program);
  else run('npm', ['exec', '--yes', '--package=node@22', '--', 'node', ...program]);
}

const platform = process.argv[2];
if (platform !== 'android' && platform !== 'ios') {
  console.error('Which phone? npm run phone -- android, or: npm run phone -- ios');
  process.exit(1);
}
const { project, dress, number, projectFile } = shells[platform];
const { version } = JSON.parse(readFileSync('package.json', 'utf8')) as { version: string };
const environment = loadEnv('phone', process.cwd());
const settings = orStop(() => readHostedSettings(environment));
const backend = environment.VITE_BACKEND_URL ?? (settings && `https://${settings.project}.web.app/backend`);
// Phones block what isn't encrypted, and with another ending the built game would never reach it.
if (!backend || !/^https:\/\/.+\/backend$/.test(backend)) {
  console.error(
    `Name your backend: VITE_BACKEND_URL=https://example.org/backend npm run phone -- ${platform}`,
  );
  process.exit(1);
}
const links = environment.VITE_LINK_HOST ?? new URL(backend).origin;
/** Exists while the project is being made, and so also after a run that was cut short. */
const unfinished = `${project}.unfinished`;
if (existsSync(unfinished)) rmSync(project, { recursive: true, force: true });
const isNew = !existsSync(project);
const hosted =
  settings && isNew ? orStop(() => readHostedShell(settings, basename(projectFile), process.env)) : undefined;
if (!isNew && existsSync(join(project, projectFile)) !== Boolean(settings)) {
  console.error(`${project} was made for another kind of backend. Delete it, and run this again.`);
  process.exit(1);
}

run('npm', ['run', '--silent', 'assets']);
run('npx', ['vite', 'build', '--logLevel', 'warn', '--mode', 'phone', '--outDir', config.webDir!], {
  VITE_BACKEND_URL: backend,
  VITE_LINK_HOST: links,
  VITE_STORE_ADDRESS: environment.VITE_STORE_ADDRESS ?? storePages[platform],
});
if (isNew) {
  writeFileSync(unfinished, '');
  capacitor('add', platform);
  dress(project, {
    linkHost: new URL(links).host,
    adApp: process.env.AD_APP ?? sampleAdApps[platform],
    hosted,
  });
  await paintPictures(project);
  rmSync(unfinished);
}
const [major = 0, minor = 0, patch = 0] = version.split('.').map(Number);
number(project, version, major * 10_000 + minor * 100 + patch);
capacitor('sync', platform);
console.log(`The project is in ${project}.`);
