import { BehaviorSubject, of } from 'rxjs';
import { expect, test, vi } from 'vitest';
import type { PermissionStatus } from '../backend/Backend';
import { scheduleNotifications } from '../device/localNotifications';
import { emptyPlayerRecord } from '../records/PlayerRecord';
import { Backend } from '../registry/contracts/Backend';
import { GamesService } from '../registry/contracts/GamesService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { openPlayerScope } from '../registry/services';
import { Reminders } from './Reminders';

const permission = vi.hoisted(() => ({ changes: {} as BehaviorSubject<PermissionStatus> }));
vi.mock('../device/localNotifications', () => ({
  cancelNotifications: async () => {},
  scheduleNotifications: vi.fn(async () => {}),
}));
vi.mock('../services/notifications/notificationPermission', () => ({
  notificationPermission: () => permission.changes,
}));

test('reminders are scheduled as soon as the player allows notifications', async () => {
  vi.useFakeTimers();
  permission.changes = new BehaviorSubject<PermissionStatus>('denied');
  const messages = { permission: async () => permission.changes.value };
  const scope = openPlayerScope();
  scope.register(Backend, { messages } as unknown as Backend);
  scope.register(GamesService, { gameList: of([]) } as unknown as GamesService);
  scope.register(OwnPlayer, { loadCurrentPlayer: async () => emptyPlayerRecord } as unknown as OwnPlayer);
  const preferences = { prefGetInt: () => undefined, prefSetInt: async () => true };
  scope.register(PreferenceStore, preferences as unknown as PreferenceStore);
  const reminders = new Reminders();
  await vi.advanceTimersByTimeAsync(3000);
  expect(scheduleNotifications).not.toHaveBeenCalled();
  permission.changes.next('granted');
  await vi.advanceTimersByTimeAsync(3000);
  expect(vi.mocked(scheduleNotifications).mock.lastCall?.[0]).toHaveLength(4);
  reminders.close();
  vi.useRealTimers();
});
