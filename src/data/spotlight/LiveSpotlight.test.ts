import { firstValueFrom } from 'rxjs';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startTestServer, type TestServer } from '../../../server/testing/testServer';
import { setClockAhead } from '../../backend/clock';
import { newSpotlightEntry, spotlightShape } from '../../records/SpotlightEntry';
import { LiveSpotlight } from './LiveSpotlight';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

it("shows drawings once the phone's clock turns out to have been set ahead", async () => {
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
  spotlight.close();
});
