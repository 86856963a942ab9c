// Runs a program that Ctrl+C is to end at once. By itself npm would go on for a while, and spoil the next installation.
import { spawn } from 'node:child_process';
import { needsShell } from './setup.mjs';

const [program, ...args] = process.argv.slice(2);
const child = spawn(program, args, { stdio: 'inherit', shell: needsShell });
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => child.kill('SIGKILL'));
child.on('exit', (code) => process.exit(code ?? 1));
