import { expect, test, vi } from 'vitest';
import { askProvider } from './askProvider';
import { ShellMessages } from './ShellMessages';

type Listener = (event: { notification: object }) => void;
const phone = vi.hoisted(() => ({
  platform: 'android',
  requestAppTrackingTransparencyPermission: vi.fn(),
  signInWithFacebook: vi.fn(),
  signInWithApple: vi.fn(),
  listeners: new Map<string, Listener>(),
}));
vi.mock('@capacitor/core', () => ({ Capacitor: { getPlatform: () => phone.platform } }));
vi.mock('@capacitor-firebase/authentication', () => ({ FirebaseAuthentication: phone }));
vi.mock('@capacitor-firebase/messaging', () => ({
  FirebaseMessaging: {
    addListener: async (name: string, listener: Listener) => phone.listeners.set(name, listener),
    getToken: async () => ({ token: 'phone-1' }),
  },
}));

test('the phone asks the provider, and the player may cancel', async () => {
  phone.signInWithFacebook.mockResolvedValueOnce({ credential: { accessToken: 'fb' } });
  expect(await askProvider('facebook.com')).toEqual({ provider: 'facebook.com', token: 'fb' });
  const [credential, name] = [{ idToken: 'id', nonce: 'n' }, 'Ada Lovelace'];
  phone.signInWithApple.mockResolvedValueOnce({ credential, user: { displayName: name } });
  expect(await askProvider('apple.com')).toEqual({ provider: 'apple.com', token: 'id', nonce: 'n', name });

  phone.signInWithFacebook.mockRejectedValueOnce(new Error('Sign in canceled.'));
  expect(await askProvider('facebook.com')).toBeUndefined();
  const reason = '(com.apple.AuthenticationServices.AuthorizationError error 1001.)';
  phone.signInWithApple.mockRejectedValueOnce(new Error(reason));
  expect(await askProvider('apple.com')).toBeUndefined();
  for (const answer of [Promise.resolve({ credential: null }), Promise.reject(new Error('No line'))]) {
    phone.signInWithFacebook.mockReturnValueOnce(answer);
    await expect(askProvider('facebook.com')).rejects.toMatchObject({ code: 'unavailable' });
  }
});

test('an iPhone asks for the tracking permission, and a refusal has an error of its own', async () => {
  phone.platform = 'ios';
  phone.signInWithFacebook.mockClear().mockResolvedValue({ credential: { accessToken: 'fb' } });
  const answers = [{ status: 'denied' }, { status: 'granted' }];
  phone.requestAppTrackingTransparencyPermission.mockImplementation(async () => answers.shift());
  await expect(askProvider('facebook.com')).rejects.toMatchObject({ details: 'tracking' });
  expect(phone.signInWithFacebook).not.toHaveBeenCalled();
  expect(await askProvider('facebook.com')).toEqual({ provider: 'facebook.com', token: 'fb' });
});

test('the opening message is returned once, and there is a token only with permission', async () => {
  let permission = 'undetermined' as 'undetermined' | 'granted';
  const ask = async () => permission;
  const messages = new ShellMessages({ permission: ask, requestPermission: ask });
  const received = vi.fn();
  messages.received.subscribe(received);
  const notification = { title: 'Ada', data: { gameId: 'g', aps: {} } };
  phone.listeners.get('notificationActionPerformed')?.({ notification });
  phone.listeners.get('notificationReceived')?.({ notification });
  const message = { title: 'Ada', data: { gameId: 'g' } };
  expect(received).toHaveBeenCalledWith(message);
  expect(await messages.initialMessage()).toEqual(message);
  expect(await messages.initialMessage()).toBeUndefined();
  expect(await messages.token()).toBeUndefined();
  permission = 'granted';
  expect(await messages.token()).toBe('phone-1');
});
