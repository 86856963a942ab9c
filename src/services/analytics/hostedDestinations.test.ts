import { expect, test, vi } from 'vitest';
import { attributionProperties, hostedDestinations } from './hostedDestinations';

test('only known attribution fields are sent, under the expected names', () => {
  const found = { tracker_name: 'Poster', click_label: 'x', network: undefined, state: 'installed' };
  expect(attributionProperties(found)).toEqual({
    adjust_tracker_name: 'Poster',
    adjust_tracker_clickLabel: 'x',
  });
});

test('without tokens everything goes to the backend’s log', async () => {
  const write = vi.fn();
  const tokens = { productToken: '', attributionToken: '', isAttributionTest: '' };
  const { product, attribution } = hostedDestinations({ write }, tokens);
  (await product).track('home_screen', {});
  attribution.trackEvent('r3hdqo', {});
  expect(write.mock.calls.map(([destination]) => destination)).toEqual(['product', 'attribution']);
});
