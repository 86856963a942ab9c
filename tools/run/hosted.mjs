// Prepares everything that a hosted project needs to run the game.
import { installPackages, run } from './setup.mjs';

installPackages();
run('npm', ['run', '--silent', 'assets']);
run('node', ['--import', 'tsx', 'tools/hosted/main.ts', ...process.argv.slice(2)]);
