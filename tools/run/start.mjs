// Sets up, builds and runs the game with its local backend.
import { runTogether } from './runTogether.mjs';
import { buildGame, installPackages } from './setup.mjs';

installPackages();
buildGame();
runTogether([['--import', 'tsx', 'server/main.ts']]);
