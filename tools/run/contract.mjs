// Runs the backend's contract tests against a hosted project that only runs tests.
import { installPackages, run } from './setup.mjs';

installPackages();
run('npx', ['vitest', 'run', '--config', 'tools/run/contract.config.ts', '--root', '.']);
