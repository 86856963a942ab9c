import { spawn } from 'node:child_process';
import { root } from './setup.mjs';

/** Runs Node programs side by side. When one of them or this program ends, all end. */
export function runTogether(...programs) {
  const children = programs.map(([args, env]) =>
    spawn(process.execPath, args, { cwd: root, stdio: 'inherit', env: { ...process.env, ...env } }),
  );
  const stop = () => {
    for (const child of children) child.kill();
  };
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, stop);
  for (const child of children) {
    child.on('exit', (code) => {
      process.exitCode ||= code ?? 0;
      stop();
    });
  }
}
