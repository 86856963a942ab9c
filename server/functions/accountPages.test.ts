import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import type { Backend } from '../../src/backend/Backend';
import { startTestServer, type TestServer } from '../testing/testServer';

let server: TestServer;
let phone: Backend;
let token: string;
/** Milliseconds that have passed for the backend since the start. */
let passed = 0;
beforeAll(async () => {
  server = await startTestServer({ clock: () => Date.now() + passed });
  phone = await server.connect();
  await phone.accounts.signInAnonymously();
  token = JSON.parse(String(await phone.functions.call('complianceToken'))).token;
  server.services.commits.run((documents) => documents.set(own(), { name: 'ann' }));
});
afterAll(() => server.close());

const own = () => ['users', phone.accounts.currentUser.uid];
const isSuspended = async () => (await phone.documents.get(own())).data?.suspended === true;
const address = (page: string, t = token) => `${server.url}/backend/data/${page}&t=${t}`;
const answer = (text: string) =>
  fetch(address('request?action=del'), { method: 'POST', body: new URLSearchParams({ answer: text }) });

describe('account pages', () => {
  it('suspends players who ask for deletion, until they withdraw it', async () => {
    expect(await (await fetch(address('request?action=del'))).text()).toContain('Delete your account?');
    expect(await isSuspended()).toBe(false);
    expect(await (await answer('delete')).text()).toContain('will be deleted');
    expect(await isSuspended()).toBe(true);
    await answer('keep');
    expect(await isSuspended()).toBe(false);
  });

  it("doesn't lift a suspension that existed before", async () => {
    server.services.commits.run((documents) => documents.update(own(), [[['suspended'], true]]));
    for (const text of ['keep', 'delete', 'keep']) await answer(text);
    expect(await isSuspended()).toBe(true);
  });

  it("returns a player's data only with a valid token", async () => {
    server.services.commits.run((documents) => {
      const [, playerId = ''] = own();
      for (let count = 0; count < 450; count++)
        documents.set(['matchmaking', `m${count}`], { createdBy: playerId });
    });
    const copy = await (await fetch(address('data_copy?'))).json();
    expect(copy.documents[own().join('/')].name).toBe('ann');
    expect(Object.keys(copy.documents).filter((path) => path.startsWith('matchmaking/'))).toHaveLength(450);
    const claim = JSON.stringify({ content: { playerId: own()[1] }, expires: Number.MAX_SAFE_INTEGER });
    const forged = `${Buffer.from(claim).toString('base64url')}.${token.split('.')[1]}`;
    for (const text of ['made-up', forged]) {
      expect((await fetch(address('data_copy?', text))).status).toBe(403);
    }
    passed = 3 * 3_600_000;
    expect((await fetch(address('data_copy?'))).status).toBe(403);
  });
});
