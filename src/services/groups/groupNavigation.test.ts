import { expect, test, vi } from 'vitest';
import { BackendError } from '../../backend/BackendError';
import { FeatureLoader } from '../../registry/contracts/FeatureLoader';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { openPlayerScope } from '../../registry/services';
import { groupLinks } from './groupNavigation';

test.each([
  ['is gone', async () => {}, false],
  ['cannot be looked up', () => Promise.reject(new BackendError('unavailable', 'Offline')), true],
  ['takes too long', () => new Promise<never>(() => {}), true],
])('the link of a group that %s counts as valid: %s', async (_state, open, expected) => {
  vi.useFakeTimers();
  const scope = openPlayerScope();
  scope.register(FeatureLoader, { open, isOpen: () => false });
  scope.register(GroupsService, { getGroupCached: async () => undefined } as unknown as GroupsService);
  const answer = groupLinks.canOpen('owls');
  await vi.advanceTimersByTimeAsync(10_000);
  await expect(answer).resolves.toBe(expected);
  vi.useRealTimers();
});
