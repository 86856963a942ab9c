// Creates or updates the native project of the phone's shell.
import { installPackages, run } from './setup.mjs';

installPackages();
run('node', ['--import', 'tsx', 'tools/phone/make.ts', ...process.argv.slice(2)]);
