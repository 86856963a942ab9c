// Builds the game if something has changed since the last build.
import { buildGame, installPackages } from './setup.mjs';

installPackages();
buildGame();
