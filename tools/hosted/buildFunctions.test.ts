import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { deleteApp, getApp } from 'firebase-admin/app';
import { expect, test, vi } from 'vitest';
import { expectLog } from '../../server/testing/expectLog';
import { StandInProject } from '../../server/testing/hosted/StandInProject';
import { readHostedSettings } from '../../src/backend/hosted/hostedSettings';
import { rulesVersion } from '../../src/backend/shared/protocol';
import { collections } from '../../src/records/collections';
import { buildFunctions } from './buildFunctions';

test('the built functions start as in the project, and handle a player’s requests', async () => {
  expectLog('error', '{"severity":"ERROR","message":"Error: lost"');
  const project = new StandInProject({ kinds: collections, mayRead: () => true });
  vi.stubEnv('FIRESTORE_EMULATOR_HOST', `127.0.0.1:${await project.start()}`);
  vi.stubEnv('METADATA_SERVER_DETECTION', 'none');
  vi.stubEnv('GCLOUD_PROJECT', 'demo');
  // Inside the project, so that its installed packages are found.
  mkdirSync('.cache', { recursive: true });
  const folder = mkdtempSync(`${process.cwd()}/.cache/functions-`);
  try {
    const settings = readHostedSettings({
      VITE_HOSTED_PROJECT: 'demo',
      VITE_HOSTED_API_KEY: 'key',
      VITE_HOSTED_APP: 'app',
      VITE_HOSTED_BUCKET: 'pictures',
    });
    await buildFunctions(folder, settings, false);
    const { main, dependencies } = JSON.parse(readFileSync(`${folder}/package.json`, 'utf8'));
    expect(Object.keys(dependencies)).toEqual(['firebase-admin', 'firebase-functions']);
    const packagesOf = (path: string) =>
      JSON.parse(readFileSync(`${path}/package-lock.json`, 'utf8')).packages;
    const [{ '': _functions, ...deployed }, tested] = [packagesOf(folder), packagesOf('.')];
    expect(deployed).toHaveProperty(['node_modules/firebase-functions']);
    expect(deployed).not.toHaveProperty(['node_modules/vite']);
    for (const path of Object.keys(deployed)) expect(deployed[path].version).toBe(tested[path]?.version);
    expect(existsSync(`${folder}/assets/data/generated/drawings.json`)).toBe(true);
    const functions = await import(/* @vite-ignore */ `${folder}/${main}`);
    expect(Object.keys(functions).sort()).toEqual([
      'backend',
      'jobs',
      'play',
      'presence',
      'report',
      'robots',
      'storeFile',
    ]);

    const heartbeat = { type: 'groupDraw', gid: 'group', sid: 'canvas', beat: 1, tts: 1 };
    const write = { kind: 'set', path: ['heartbeats', 'ada'], data: heartbeat };
    const data = {
      version: rulesVersion,
      requests: [JSON.stringify({ id: 'one', op: 'commit', writes: [write] })],
    };
    const [answer] = await functions.play.run({ auth: { uid: 'ada' }, data });
    expect(JSON.parse(answer)).toEqual({ id: 'one', result: null, isStored: true });
    expect(getApp().options.storageBucket).toBe('pictures');
    expect(await functions.report.run({ auth: { uid: 'ada' }, data: { text: 'Error: lost' } })).toBeNull();
    await expect(functions.play.run({ data })).rejects.toThrow('Nobody is signed in');
    await deleteApp(getApp());
  } finally {
    rmSync(folder, { recursive: true });
    project.stop();
    vi.unstubAllEnvs();
  }
});
