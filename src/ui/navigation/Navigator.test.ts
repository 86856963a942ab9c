import { expect, test } from 'vitest';
import { Navigator } from './Navigator';

test('the back action waits for a page that is still being built', () => {
  const navigator = new Navigator();
  const open = (name: string) => void navigator.pushPage(() => null, { name });
  open('home');
  navigator.shown = navigator.stack.value;
  open('canvas');
  navigator.back();
  expect(navigator.names).toEqual(['home', 'canvas']);
  navigator.shown = navigator.stack.value;
  navigator.back();
  expect(navigator.names).toEqual(['home']);
});
