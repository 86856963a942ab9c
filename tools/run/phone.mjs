// Makes the native project of the phone's shell, or brings it up to date.
import { installPackages, run } from './setup.mjs';

installPackages();
run('node', ['--import', 'tsx', 'tools/phone/make.ts', ...process.argv.slice(2)]);
