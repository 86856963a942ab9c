import { afterAll } from 'vitest';
import { documentsContract } from '../../src/backend/contract/documentsContract';
import { startHostedGame } from '../testing/hosted/startHostedGame';
import { contractGame } from './contractGame';

let stop: (() => Promise<void>) | undefined;
afterAll(() => stop?.());

documentsContract({
  start: async () => {
    const { connect, close } = await startHostedGame({
      ...contractGame,
      mayRead: (path) => /^(things|requests)\//.test(path),
    });
    stop = close;
    return [connect(), connect()];
  },
  finestTime: 345_678_000,
  counts: 25,
});
