import { renderToString } from 'react-dom/server';
import { expect, test, vi } from 'vitest';
import { appNavigator } from './Navigator';
import { PageKey, useHolder } from './pageHooks';

const close = vi.fn();

function Canvas() {
  useHolder(() => ({ close }));
  return null;
}

test('a page that closes before it was on the screen leaves no state holder behind', () => {
  for (const name of ['home', 'canvas']) void appNavigator.pushPage(() => null, { name });
  // Without effects, like a render that React discards.
  renderToString(
    <PageKey value={appNavigator.top?.key}>
      <Canvas />
    </PageKey>,
  );
  expect(close).not.toHaveBeenCalled();
  appNavigator.pop();
  expect(close).toHaveBeenCalledOnce();
});
