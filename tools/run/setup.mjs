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
  const [installed, builtFor] = existsSync(stamp) ? readFileSync(stamp, 'utf8').split(' ') : ['', modules];
  if (installed === wanted && builtFor === modules) return;
  console.log('Installing packages, which takes a few minutes the first time …');
  // On many servers NODE_ENV leaves out what the game is built with.
  const quietly = { stdio: ['inherit', 'ignore', 'inherit'] };
  const options = ['--include=dev', '--no-audit', '--no-fund', '--loglevel=error'];
  const npm = (...way) => run('npm', [...way, ...options], quietly);
  // `npm ci` would first remove all packages, even while a running program uses them. This file comes last: without it
  // the first installation was cut short, and what it left doesn't work.
  if (existsSync(join(root, 'node_modules/.package-lock.json'))) npm('install', '--no-save');
  else run('node', ['tools/run/endAtOnce.mjs', 'npm', 'ci', ...options], quietly);
  // Some packages only run on the release of Node.js for which they were built.
  if (builtFor !== modules) npm('rebuild');
  writeFileSync(stamp, `${wanted} ${modules}`);
}

/**
 * Returns a text that changes with everything that the game is built from. Dates don't tell: an update may bring files
 * that are older than the last build.
 */
export function digestSources() {
  const settings = Object.entries(process.env).filter(([name]) => name.startsWith('VITE_'));
  const hash = createHash('sha256').update(JSON.stringify(settings.sort()));
  const add = (path) => {
    const entry = statSync(join(root, path), { throwIfNoEntry: false });
    if (entry?.isFile()) hash.update(`${path} ${entry.size} `).update(readFileSync(join(root, path)));
    if (!entry?.isDirectory()) return;
    for (const name of readdirSync(join(root, path))) if (name !== 'generated') add(`${path}/${name}`);
  };
  const files = readdirSync(root).filter((name) => name.startsWith('.env'));
  for (const file of ['index.html', 'vite.config.ts', 'package.json', 'package-lock.json', ...files])
    add(file);
  for (const folder of ['src', 'assets', 'tools', 'public']) add(folder);
  return hash.digest('hex');
}

/** Says what the last build was made from. Every build empties the folder first, so one that was cut short leaves none. */
const builtFrom = join(root, 'dist/.sources');

export const noteBuild = (sources) => writeFileSync(builtFrom, sources);

/** Builds the game unless nothing has changed since the last build. */
export function buildGame() {
  const sources = digestSources();
  if (existsSync(builtFrom) && readFileSync(builtFrom, 'utf8') === sources) return;
  console.log('Building the game …');
  run('npm', ['run', '--silent', 'assets']);
  run('npx', ['vite', 'build', '--logLevel', 'warn']);
  noteBuild(sources);
}
