// Serves the game for development: pages reload on changes, and the backend restarts.
import { once } from 'node:events';
import { createServer } from 'node:net';
import { runTogether } from './runTogether.mjs';
import { installPackages, run } from './setup.mjs';

const port = Number(process.env.PORT ?? 4173);
const backendPort = Number(process.env.BACKEND_PORT ?? port + 1);
// Most often `npm start` is still running. Vite would end with a stack trace.
const probe = createServer();
try {
  await once(probe.listen(port, 'localhost'), 'listening');
} catch {
  console.error(
    `Port ${port} can’t be used, perhaps since the game is running already. Close it first, or give this one a port ` +
      'and a folder of its own: DATA_DIR=.data2 PORT=8080 npm run dev',
  );
  process.exit(1);
}
probe.close();
installPackages();
run('npm', ['run', '--silent', 'assets']);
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
