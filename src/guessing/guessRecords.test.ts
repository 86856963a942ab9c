import { afterAll, beforeAll, expect, it } from 'vitest';
import { startTestServer, type TestServer } from '../../server/testing/testServer';
import type { Backend } from '../backend/Backend';
import type { StoredMap } from '../backend/Documents';
import { documentPath } from '../records/documentPath';
import { guessRecordToJson, newGuessRecord } from '../records/GuessRecord';
import { createGuessRecordRepository } from './createGuessRecordRepository';
import { GuessLogRecorder } from './GuessLogRecorder';

let server: TestServer;
let guesser: Backend;
let drawer: Backend;
beforeAll(async () => {
  server = await startTestServer();
  [guesser, drawer] = [await server.connect(), await server.connect()];
  for (const phone of [guesser, drawer]) await phone.accounts.signInAnonymously();
});
afterAll(() => server.close());

const newTurn = (dkey: string) =>
  newGuessRecord({ dkey, word: 'CAT', tileSet: 'CATQWERTYUIO', pid: '', gid: 'g', cid: 'c' });

it('records the time between moves without pauses, and adds a skipped replay once', () => {
  let now = 1000;
  const recorder = new GuessLogRecorder(newTurn('d'), () => now);
  const play = (milliseconds: number) => {
    now += milliseconds;
    recorder.recordMove({ type: 'recall' });
  };
  play(300);
  recorder.creditSkippedReplay(8000);
  now += 200;
  recorder.pause();
  now += 3_600_000;
  recorder.resume();
  play(300);
  play(40);
  recorder.setGuessResult(true, 7);
  expect(recorder.record.commands.map(({ ctime }) => ctime)).toEqual([300, 8500, 40]);
  expect(recorder.record.result).toEqual({ guessed: true, previousStreak: 7, guessTime: 8840 });

  // If a replay is skipped again, the artist has already seen a part of it.
  const goneOn = new GuessLogRecorder(recorder.record, () => now);
  goneOn.creditSkippedReplay(9000);
  goneOn.recordMove({ type: 'recall' });
  goneOn.setGuessResult(true, 7);
  expect(goneOn.record.commands.at(-1)?.ctime).toBe(160);
  expect(goneOn.record.result?.guessTime).toBe(9000);
});

it('lets the artist read the record of the guess', async () => {
  const guesserId = guesser.accounts.currentUser.uid;
  const records = createGuessRecordRepository(drawer.documents);
  expect(await records.fetchGuessRecord('d', guesserId)).toMatchObject({
    errorCode: 1,
    message: 'does not exists',
  });
  const recorder = new GuessLogRecorder(newTurn('d'));
  recorder.recordMove({ type: 'giveUp' });
  recorder.setGuessResult(false, 0);
  const path = documentPath('drawings_v3/guess_records', 'd', guesserId);
  const store = (record: StoredMap) =>
    server.services.commits.run((documents) => documents.set(path, record));
  store(guessRecordToJson(recorder.record));
  expect(await records.fetchGuessRecord('d', guesserId)).toMatchObject({ value: recorder.record });
  store({ gb: 'broken' });
  expect(await records.fetchGuessRecord('d', guesserId)).toMatchObject({ ok: false, errorCode: 2 });
});
