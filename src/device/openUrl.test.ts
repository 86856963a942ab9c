import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { openUrl } from './openUrl';

vi.mock('@capacitor/core', () => ({ Capacitor: { isNativePlatform: () => true } }));
vi.mock('@capacitor/browser', () => ({ Browser: {} }));
beforeAll(() => void vi.useFakeTimers());
afterAll(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  ['the network’s app', 'network://player', true],
  ['the network’s app, which isn’t installed', 'network://player', false],
  ['an e-mail without a mail program', 'mailto:help@example.org', false],
])('a phone reports whether it could open %s', async (_, address, isInstalled) => {
  const page = new EventTarget();
  const open = () => isInstalled && setTimeout(() => page.dispatchEvent(new Event('blur')));
  vi.stubGlobal('window', Object.assign(page, { open }));
  vi.stubGlobal('document', new EventTarget());
  vi.stubGlobal('location', { href: 'https://localhost/' });
  const opened = openUrl(address, true);
  await vi.advanceTimersByTimeAsync(2000);
  expect(await opened).toBe(isInstalled);
});
