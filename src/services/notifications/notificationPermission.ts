import { Capacitor } from '@capacitor/core';
import { concatMap, merge, type Observable, Subject, startWith } from 'rxjs';
import type { PermissionStatus } from '../../backend/Backend';
import { whenResumed } from '../../device/Lifecycle';
import { openNotificationSettings } from '../../device/notificationSettings';
import { Backend } from '../../registry/contracts/Backend';
import { service } from '../../registry/services';
import { showToast } from '../../ui/overlays/toasts';

const asked = new Subject<void>();

/**
 * Emits whether notifications are allowed. Checks again whenever the player returns to the game, perhaps from the
 * system's settings.
 */
export const notificationPermission = (): Observable<PermissionStatus> =>
  merge(asked, whenResumed()).pipe(
    startWith(undefined),
    concatMap(() => service(Backend).messages.permission()),
  );

/** Asks for the permission. Players who have refused it before can only change that in the system's settings. */
export async function turnOnNotifications(): Promise<void> {
  const { messages } = service(Backend);
  const before = await messages.permission();
  const permission = before === 'undetermined' ? await messages.requestPermission() : before;
  asked.next();
  if (permission === 'granted') return;
  if (Capacitor.isNativePlatform() && (await openNotificationSettings())) return;
  showToast("Allow notifications for the game in your browser's settings.");
}
