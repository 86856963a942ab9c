import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('../..', import.meta.url));
const stamp = join(root, 'node_modules/.installed');

const [major, minor] = process.versions.node.split('.').map(Number);
if (major < 22 ? major !== 20 || minor < 19 : major === 22 && minor < 12) {
  // Packages would fail later, with errors that don't tell why.
  console.error(`Scrawlix Me needs Node.js 20.19, 22.12 or later. This one is ${process.versions.node}.`);
  process.exit(1);
}

/** On Windows `npm` and `npx` are scripts, which only a shell can run. */
export const needsShell = process.platform === 'win32';

/** Runs a program, and ends with it if it fails. What went wrong it has said itself, unless it was cut short. */
export function run(command, args, options = {}) {
  const { status, signal } = spawnSync(command, args, {
    cwd: root,
    shell: needsShell,
    stdio: 'inherit',
    ...options,
  });
  if (status !== 0) {
    if (status === null)
      console.error(
        `\n${command} ${args.join(' ')} ${signal ? `was ended by ${signal}` : 'could not start'}`,
      );
    process.exit(status ?? 1);
  }
}

/** Installs the packages of the lock file unless they are there already. */
export function installPackages() {
  const wanted = createHash('sha256')
    .update(readFileSync(join(root, 'package-lock.json')))
    .digest('hex');
  const { modules } = process.versions;
  const [installed, builtFor = modules] = existsSync(stamp) ? readFileSync(stamp, 'utf8').split(' ') : [];
  if (installed === wanted && builtFor === modules) return;
  console.log('Installing packages, which takes a few minutes the first time …');
  // On many servers NODE_ENV leaves out what the game is built with.
  const npm = (...way) =>
    run('npm', [...way, '--include=dev', '--no-audit', '--no-fund', '--loglevel=error'], {
      stdio: ['inherit', 'ignore', 'inherit'],
    });
  // `npm ci` would first remove all packages, even while a running program uses them.
  if (existsSync(join(root, 'node_modules'))) npm('install', '--no-save');
  else npm('ci');
  // Some packages only run on the release of Node.js for which they were built.
  if (builtFor !== modules) npm('rebuild');
  writeFileSync(stamp, `${wanted} ${modules}`);
}

function newest(path) {
  const entry = statSync(path, { throwIfNoEntry: false });
  if (!entry) return 0;
  if (!entry.isDirectory()) return entry.mtimeMs;
  return Math.max(
    0,
    ...readdirSync(path).map((name) => (name === 'generated' ? 0 : newest(join(path, name)))),
  );
}

/** Builds the game unless nothing has changed since the last build. */
export function buildGame() {
  const built = statSync(join(root, 'dist/index.html.br'), { throwIfNoEntry: false })?.mtimeMs ?? 0;
  const files = ['index.html', 'vite.config.ts', 'package-lock.json', '.env', '.env.local'];
  const sources = ['src', 'assets', 'tools', 'public', ...files];
  if (sources.every((source) => newest(join(root, source)) < built)) return;
  console.log('Building the game …');
  run('npm', ['run', '--silent', 'build']);
}
