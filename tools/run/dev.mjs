// Serves the game for development: pages reload on changes, and the backend restarts.
import { runTogether } from './runTogether.mjs';
import { installPackages, run } from './setup.mjs';

installPackages();
run('npm', ['run', '--silent', 'assets']);
const port = Number(process.env.PORT ?? 4173);
const backendPort = Number(process.env.BACKEND_PORT ?? port + 1);
runTogether(
  [
    ['--import', 'tsx', '--watch', '--watch-preserve-output', 'server/main.ts'],
    { PORT: String(backendPort), GAME_URL: `http://localhost:${port}` },
  ],
  [
    ['node_modules/vite/bin/vite.js', '--port', String(port), '--strictPort', '--bypass-lock'],
    { BACKEND_PORT: String(backendPort) },
  ],
);
