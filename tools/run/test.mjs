// Runs all checks and tests. Independent steps run side by side; browser tests run alone, since they need the whole
// computer.
import { spawn, spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { buildGame, installPackages, needsShell, root, run } from './setup.mjs';

const named = process.argv.slice(2);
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
  await holds(
    lint,
    step('Layers', 'npm run --silent layers'),
    step('Types', 'npx tsc -p .'),
    step('Types of the backend, without a browser', 'npx tsc -p tsconfig.server.json'),
    step('Unit tests', 'npx vitest run --project unit'),
    step('Build', 'npx vite build --logLevel warn'),
  );
  await browsers;
  console.log('— Browser tests');
  run('npx', ['vitest', 'run', '--project', 'browser']);
}

/** True for a browser test that one of the given names selects. */
function isNamed(file) {
  return file.endsWith('.e2e.ts') && named.some((name) => `e2e/${file}`.includes(name));
}

/** Runs a command and returns whether it succeeded. Its output is shown only if it failed. */
function step(title, command) {
  const begun = Date.now();
  const [program, ...args] = command.split(' ');
  const colors = process.stdout.isTTY ? { FORCE_COLOR: '1' } : {};
  const child = spawn(program, args, {
    cwd: root,
    shell: needsShell,
    stdio: ['ignore', 'pipe', 'pipe'],
    env: { ...process.env, ...colors },
  });
  const printed = [];
  for (const output of [child.stdout, child.stderr]) output.on('data', (piece) => printed.push(piece));
  return new Promise((resolve) => {
    child.on('close', (code) => {
      const seconds = ((Date.now() - begun) / 1000).toFixed();
      console.log(`— ${title}: ${code === 0 ? 'good' : 'FAILED'} (${seconds} s)`);
      if (code !== 0) process.stdout.write(Buffer.concat(printed));
      resolve(code === 0);
    });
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
    const installing = spawn('sh', ['-c', ['apt-get update -qq', ...install].join('; ')], {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    });
    await new Promise((resolve) => installing.on('close', resolve));
  }
  if (!hasWebKit()) console.log('WPE WebKit can’t be had here: only Chromium or Chrome plays.');
}
