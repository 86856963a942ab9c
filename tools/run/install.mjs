// Installs packages that are missing: all of them at first, later those that somebody else has added.
import { installPackages } from './setup.mjs';

installPackages();
