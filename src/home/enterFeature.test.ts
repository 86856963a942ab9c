import { expect, test, vi } from 'vitest';
import { expectLog } from '../../server/testing/expectLog';
import { FeatureLoader } from '../registry/contracts/FeatureLoader';
import { openPlayerScope } from '../registry/services';
import { enterFeature } from './enterFeature';

test('a home that opens while the line is down gets its groups once it is back', async () => {
  expectLog('error', 'A step failed');
  vi.useFakeTimers();
  const open = vi.fn<FeatureLoader['open']>().mockRejectedValueOnce(new Error('offline'));
  openPlayerScope().register(FeatureLoader, { open, isOpen: () => false });
  const onGroups = vi.fn();
  const waiting = enterFeature('groups').subscribe(onGroups);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(onGroups).toHaveBeenCalledOnce();
  waiting.unsubscribe();
  vi.useRealTimers();
});
