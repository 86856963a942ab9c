import { expect, test } from 'vitest';
import { credentialIn, signInAddress } from './askProvider';

const apps = { facebookApp: '42', appleService: 'org.example' };
const asked = { state: 's', nonce: 'secret', back: 'https://example.org/' };

test("a provider's response only counts for its own request", () => {
  const ask = (provider: 'facebook.com' | 'apple.com', answer: string) =>
    credentialIn(answer, provider, asked);
  expect(ask('facebook.com', '&state=s&access_token=t')).toEqual({ provider: 'facebook.com', token: 't' });
  expect(ask('apple.com', '&state=s&id_token=t')).toEqual({
    provider: 'apple.com',
    token: 't',
    nonce: 'secret',
  });
  expect(ask('facebook.com', '&state=other&access_token=t')).toBeUndefined();
  expect(ask('facebook.com', 'error=access_denied&state=s&')).toBeUndefined();
  expect(() => ask('apple.com', '&error=invalid_client&state=s')).toThrow('invalid_client');
});

test("the nonce isn't sent, and a build without the provider's app id fails", () => {
  const address = new URL(signInAddress('apple.com', apps, asked));
  expect(address.searchParams.get('nonce')).toMatch(/^[0-9a-f]{64}$/);
  expect(address.href).not.toContain('secret');
  expect(() => signInAddress('facebook.com', { ...apps, facebookApp: '' }, asked)).toThrow('facebook.com');
});
