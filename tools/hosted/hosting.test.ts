import { matchesGlob } from 'node:path';
import { expect, test, vi } from 'vitest';
import { readHostedSettings } from '../../src/backend/hosted/hostedSettings';
import { hosting } from './hosting';
import { missingServices } from './missingServices';

test('phones cache built files for good, but not the response for a missing one', () => {
  // Node says at each start that matchesGlob is new.
  vi.spyOn(process, 'emitWarning').mockImplementation(() => {});
  const entry = (name: string, isFolder = false) => ({ name, isDirectory: () => isFolder });
  const built = [entry('start-a_1.js'), entry('page-b-2.css'), entry('art-c3', true)];
  const { headers } = hosting(built);
  const isKept = (path: string) => {
    const rules = headers.filter(({ source }) => matchesGlob(path, source)).flatMap((rule) => rule.headers);
    return rules.findLast(({ key }) => key === 'cache-control')?.value.includes('immutable');
  };
  const there = ['/built/start-a_1.js', '/built/page-b-2.css', '/built/art-c3/icons/owl.svg'];
  const missing = [
    '/built/start-a_0.js',
    '/built/art-c2/owl.svg',
    '/built/',
    '/',
    '/friends',
    '/backend/alive',
  ];
  expect([there.map(isKept), missing.map(isKept)]).toEqual([there.map(() => true), missing.map(() => false)]);
});

test('a project with only the required settings is told what the game lacks', () => {
  const required = {
    VITE_HOSTED_PROJECT: 'demo',
    VITE_HOSTED_API_KEY: 'key',
    VITE_HOSTED_APP: 'app',
  };
  const told = missingServices(readHostedSettings(required)!).join('\n');
  for (const name of ['FACEBOOK_APP', 'APPLE_SERVICE', 'SENDER and VITE_HOSTED_MESSAGE_KEY', 'MEASUREMENT']) {
    expect(told).toContain(`VITE_HOSTED_${name}`);
  }
  const more = readHostedSettings({ ...required, VITE_HOSTED_FACEBOOK_APP: '1' })!;
  expect(missingServices(more).join()).not.toContain('FACEBOOK');
});
