import { firstValueFrom } from 'rxjs';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { storeDrawing } from '../../../server/testing/finishedDrawing';
import { startTestServer, type TestServer } from '../../../server/testing/testServer';
import { setClockAhead } from '../../backend/clock';
import { newSpotlightEntry, spotlightShape } from '../../records/SpotlightEntry';
import { LiveSpotlight } from './LiveSpotlight';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

it("shows drawings once the phone's clock turns out to have been set ahead, and takes many at once", async () => {
  const { accounts, documents } = await server.connect();
  const { uid: playerId } = await accounts.signInAnonymously();
  const entry = spotlightShape.write(newSpotlightEntry('drawing', playerId));
  server.services.commits.run((commit) => commit.set(['spotlight', 'drawing'], entry));

  setClockAhead(3 * 24 * 3_600_000);
  const spotlight = new LiveSpotlight({
    playerId,
    documents,
    fetchDrawingById: () => Promise.reject(new Error('not needed')),
    logEvent: () => {},
  });
  expect(await firstValueFrom(spotlight.liveSpotlightEntriesOf(playerId))).toEqual([]);
  setClockAhead(0);
  await expect.poll(() => spotlight.isInSpotlight('drawing')).toBe(true);

  // A player may select all their drawings at once.
  const many = Array.from({ length: 60 }, (_, at) => ({ id: `many${at}`, word: 'CAT' }));
  for (const { id } of many) storeDrawing(server, playerId, { id });
  expect(await spotlight.addToSpotlight(many)).toBe(true);
  spotlight.close();
});
