// Everything that must hold, in order; stops at the first failure.
import { spawnSync } from 'node:child_process';
import { installPackages, run } from './setup.mjs';

const steps = [
  ['Lint and format', 'npx', ['biome', 'ci', '--error-on-warnings', '.']],
  ['Pictures and data', 'npm', ['run', '--silent', 'assets']],
  ['Types', 'npx', ['tsc', '-p', '.']],
  ['Unit tests', 'npx', ['vitest', 'run', '--project', 'unit']],
  ['Build', 'npm', ['run', '--silent', 'build']],
  ['Browser tests', 'npx', ['vitest', 'run', '--project', 'browser']],
];

installPackages();
installBrowser();
for (const [title, command, args] of steps) {
  console.log(`\n— ${title}`);
  run(command, args);
}

/** The browser tests need Chromium: `CHROMIUM` names it, else it is looked for and, on Debian as root, installed. */
function installBrowser() {
  const found = () => process.env.CHROMIUM || spawnSync('which', ['chromium']).status === 0;
  if (found()) return;
  if (process.getuid?.() === 0 && spawnSync('which', ['apt-get']).status === 0) {
    console.log('Installing Chromium …');
    run('apt-get', ['update', '-qq']);
    run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', 'chromium'], {
      stdio: ['ignore', 'ignore', 'inherit'],
    });
  }
  if (found()) return;
  console.error('The browser tests need Chromium: install it, or name its program in CHROMIUM.');
  process.exit(1);
}
