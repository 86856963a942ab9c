// Installs packages that are missing, for example after somebody else has added one.
import { installPackages } from './setup.mjs';

installPackages();
