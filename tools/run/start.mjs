// Sets up, builds and runs the game with its local backend.
import { buildGame, installPackages, run } from './setup.mjs';

installPackages();
buildGame();
run(process.execPath, ['--import', 'tsx', 'server/main.ts']);
