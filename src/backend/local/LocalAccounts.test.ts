import { expect, it, vi } from 'vitest';
import { startTestServer } from '../../../server/testing/testServer';
import { memoryStorage } from '../storage';

it('signs one player in and out in all tabs of a browser', async () => {
  const browser = new EventTarget();
  vi.stubGlobal('addEventListener', browser.addEventListener.bind(browser));
  const tell = () => browser.dispatchEvent(Object.assign(new Event('storage'), { key: 'backend.session' }));
  const server = await startTestServer();
  const storage = memoryStorage();
  const [one, other] = [await server.connect(storage), await server.connect(storage)];

  const { uid } = await one.accounts.signInAnonymously();
  tell();
  expect(other.accounts.currentUser.uid).toBe(uid);
  expect((await other.documents.get(['private_user', uid])).exists).toBe(false);

  await one.accounts.signOut();
  const next = await one.accounts.signInAnonymously();
  tell();
  expect(other.accounts.currentUser.uid).toBe(next.uid);
  await expect(other.documents.get(['private_user', uid])).rejects.toMatchObject({
    code: 'permission-denied',
  });
  vi.unstubAllGlobals();
  await server.close();
});
