// Runs all checks and tests. Independent steps run side by side; browser tests run alone, since they need the whole
// computer.
import { spawn, spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { buildGame, digestSources, installPackages, needsShell, noteBuild, root, run } from './setup.mjs';

const named = process.argv.slice(2);
// All programs that this one starts print colours in a terminal, and none into a file.
process.env[process.stdout.isTTY ? 'FORCE_COLOR' : 'NO_COLOR'] ??= '1';
const needsBrowser = named.length === 0 || readdirSync(join(root, 'e2e')).some(isNamed);
const browsers = needsBrowser && installBrowsers();
installPackages();
if (named.length) {
  if (needsBrowser) buildGame();
  else run('npm', ['run', '--silent', 'assets']);
  await browsers;
  run('npx', ['vitest', 'run', ...named]);
} else {
  const lint = step('Lint and format', 'npx biome ci --error-on-warnings .');
  await holds(step('Pictures and data', 'npm run --silent assets'));
  const sources = digestSources();
  await holds(
    lint,
    step('Layers', 'npm run --silent layers'),
    step('Types', 'npx tsc -p .'),
    step('Types of the backend, without a browser', 'npx tsc -p tsconfig.server.json'),
    step('Unit tests', 'npx vitest run --project unit'),
    step('Build', 'npx vite build --logLevel warn'),
  );
  noteBuild(sources);
  await browsers;
  console.log('— Browser tests');
  run('npx', ['vitest', 'run', '--project', 'browser']);
}

/** True for a browser test that one of the given names selects. */
function isNamed(file) {
  return file.endsWith('.e2e.ts') && named.some((name) => `e2e/${file}`.includes(name));
}

/** Runs a command and returns whether it succeeded. Its output is shown only if it failed. */
async function step(title, command) {
  const begun = Date.now();
  const { isGood, printed } = await runQuietly(command);
  const seconds = ((Date.now() - begun) / 1000).toFixed();
  console.log(`— ${title}: ${isGood ? 'good' : 'FAILED'} (${seconds} s)`);
  if (!isGood) process.stdout.write(printed);
  return isGood;
}

function runQuietly(command, env) {
  const [program, ...args] = command.split(' ');
  const child = spawn(program, args, {
    cwd: root,
    shell: needsShell,
    stdio: ['ignore', 'pipe', 'pipe'],
    env: { ...process.env, ...env },
  });
  const parts = [];
  for (const output of [child.stdout, child.stderr]) output.on('data', (part) => parts.push(part));
  return new Promise((resolve) => {
    child.on('close', (code) => resolve({ isGood: code === 0, printed: Buffer.concat(parts) }));
  });
}

async function holds(...steps) {
  if ((await Promise.all(steps)).includes(false)) process.exit(1);
}

/**
 * Browser tests run in two engines: Chromium (or an installed Chrome) and WPE WebKit. Installs missing ones on Debian
 * when run as root, while other steps run.
 */
async function installBrowsers() {
  const has = (program) => spawnSync('which', [program]).status === 0;
  const hasWebKit = () => has('WPEWebDriver') && has('cog');
  const missing = [];
  if (!process.env.CHROMIUM && !has('chromium')) missing.push('chromium');
  if (!hasWebKit()) missing.push('cog wpewebkit-driver');
  if (missing.length && process.getuid?.() === 0 && has('apt-get')) {
    console.log(`Installing ${missing.join(' ')} …`);
    const install = missing.map((names) => `apt-get install -y -qq --no-install-recommends ${names}`);
    for (const command of ['apt-get update -qq', ...install]) {
      const { isGood, printed } = await runQuietly(command, { DEBIAN_FRONTEND: 'noninteractive' });
      if (!isGood) process.stdout.write(printed);
    }
  }
  if (!hasWebKit()) console.log('WPE WebKit can’t be had here: only Chromium or Chrome plays.');
}
