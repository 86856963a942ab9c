import type { Messages } from '../backend/Backend';
import { cancelNotifications } from '../device/localNotifications';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { Backend } from '../registry/contracts/Backend';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { service } from '../registry/services';
import { notificationPermission } from '../services/notifications/notificationPermission';
import type { Release } from '../state/Disposer';
import { BackgroundNotifications } from './BackgroundNotifications';
import { deletePushToken, PushTokens } from './PushTokens';
import { Reminders } from './Reminders';

/**
 * Starts everything that reaches the player while the game is in the background or closed. Returns a function that
 * ends it.
 */
export function startNotifications(): Release {
  const parts = [
    new Reminders(),
    new BackgroundNotifications(),
    new PushTokens({
      playerId: service(OwnPlayer).playerId,
      backend: service(Backend),
      preferences: service(PreferenceStore),
      analytics: service(AppAnalytics),
      permission: notificationPermission(),
    }),
  ];
  return () => {
    for (const part of parts) part.close();
  };
}

/** Ends what an earlier start of the game has left: reminders, and the phone's registration for push notifications. */
export async function endNotifications(messages: Messages): Promise<void> {
  deletePushToken(messages);
  await cancelNotifications();
}
