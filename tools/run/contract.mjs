// Tries the game's backend against a hosted project that is there for tests.
import { installPackages, run } from './setup.mjs';

installPackages();
run('npx', ['vitest', 'run', '--config', 'tools/run/contract.config.ts', '--root', '.']);
