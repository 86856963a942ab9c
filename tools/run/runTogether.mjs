import { spawn } from 'node:child_process';
import { root } from './setup.mjs';

/** Runs Node programs side by side. When one of them or this program ends, all end. */
export function runTogether(...programs) {
  const children = programs.map(([args, env]) =>
    spawn(process.execPath, args, { cwd: root, stdio: 'inherit', env: { ...process.env, ...env } }),
  );
  let isStopping = false;
  const stop = () => {
    isStopping = true;
    for (const child of children) child.kill();
  };
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, stop);
  for (const child of children) {
    child.on('exit', (code, signal) => {
      // The system kills what needs more memory than there is. Whatever watches over the game has to start it again.
      if (signal && !isStopping) console.error(`The game was ended by ${signal}`);
      process.exitCode ||= code ?? (isStopping ? 0 : 1);
      stop();
    });
  }
}
