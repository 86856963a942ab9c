import { expect, test } from 'vitest';
import { readHostedSettings } from './hostedSettings';

const whole = { VITE_HOSTED_PROJECT: 'ink', VITE_HOSTED_API_KEY: 'key', VITE_HOSTED_APP: '1:2:web:3' };

test('settings make a hosted or a local build, and incomplete ones are refused', () => {
  expect(readHostedSettings({ VITE_SITE_HOST: 'x', VITE_HOSTED_PROJECT: ' ' })).toBeUndefined();
  expect(readHostedSettings(whole)).toMatchObject({
    project: 'ink',
    region: 'us-central1',
    database: 'https://ink-default-rtdb.firebaseio.com',
    bucket: 'ink.firebasestorage.app',
    facebookApp: '',
  });
  const refused = [
    [{ VITE_HOSTED_PROJECT: 'ink' }, 'VITE_HOSTED_API_KEY, VITE_HOSTED_APP'],
    [{ VITE_HOSTED_FACEBOOK_APP: '1' }, 'VITE_HOSTED_PROJECT'],
    [{ ...whole, VITE_HOSTED_SENDER: '1' }, 'VITE_HOSTED_MESSAGE_KEY'],
    [{ ...whole, VITE_HOSTED_REGOIN: 'x' }, 'VITE_HOSTED_REGOIN'],
  ] as const;
  for (const [environment, name] of refused) expect(() => readHostedSettings(environment)).toThrow(name);
});
