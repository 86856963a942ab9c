import { expect, test } from 'vitest';
import { requestWithSpinner } from './requestWithSpinner';

test('whoever asks again while a request is pending gets its result once', async () => {
  const results: string[] = [];
  const ask = (when: string) =>
    requestWithSpinner({ name: 'join', send: async () => 'joined', onResult: () => results.push(when) });
  await Promise.all([ask('first'), ask('again')]);
  expect(results).toEqual(['again']);
});
