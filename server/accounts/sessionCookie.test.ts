import { expect, it } from 'vitest';
import { memoryStorage } from '../../src/backend/storage';
import { startTestServer } from '../testing/testServer';

it('returns a session only to pages of this server, and only while it is valid', async () => {
  const server = await startTestServer();
  const storage = memoryStorage();
  const phone = await server.connect(storage);
  const { uid } = await phone.accounts.signInAnonymously();
  const { secret } = JSON.parse(storage.getItem('backend.session')!) as { secret: string };
  const ask = (method: string, headers: Record<string, string>) =>
    fetch(`${server.url}/backend/session`, { method, headers });

  const origin = server.url;
  const kept = await ask('PUT', { origin, authorization: `Bearer ${secret}` });
  const [cookie = '', mark = ''] = kept.headers.getSetCookie();
  expect(cookie).toMatch(/HttpOnly; Path=\/backend\/session; SameSite=Strict; Max-Age=\d{8}/);
  expect(mark).toMatch(/=yes; Path=\/; /);
  const browser = { cookie: cookie.split(';')[0]! };

  expect(await (await ask('POST', { ...browser, origin })).json()).toMatchObject({ secret, user: { uid } });
  const throughProxy = { origin: 'https://play.example.org', 'x-forwarded-host': 'play.example.org' };
  expect((await ask('POST', { ...browser, ...throughProxy })).status).toBe(200);
  for (const foreign of ['http://localhost:1', 'https://example.org', 'null', '']) {
    expect((await ask('POST', { ...browser, origin: foreign })).status, foreign).toBe(403);
  }
  await phone.accounts.signOut();
  const ended = await ask('POST', { ...browser, origin });
  expect([ended.status, ended.headers.getSetCookie()[0]]).toEqual([
    204,
    expect.stringContaining('Max-Age=0'),
  ]);
  await server.close();
});
