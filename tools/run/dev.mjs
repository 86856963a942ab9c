// Serves the work in progress: the game with live reload, the backend restarted when it changes.
import { spawn } from 'node:child_process';
import { installPackages, root, run } from './setup.mjs';

installPackages();
run('npm', ['run', '--silent', 'assets']);
const port = Number(process.env.PORT ?? 4173);
const backendPort = Number(process.env.BACKEND_PORT ?? port + 1);
const start = (args, env) =>
  spawn(process.execPath, args, { cwd: root, stdio: 'inherit', env: { ...process.env, ...env } });
const running = [
  start(['--import', 'tsx', '--watch', '--watch-preserve-output', 'server/main.ts'], {
    PORT: String(backendPort),
  }),
  start(['node_modules/vite/bin/vite.js', '--port', String(port), '--strictPort', '--bypass-lock'], {
    BACKEND_PORT: String(backendPort),
  }),
];
const stop = () => {
  for (const child of running) child.kill();
};
process.on('SIGINT', stop);
process.on('SIGTERM', stop);
for (const child of running) child.on('exit', stop);
