import { Capacitor } from '@capacitor/core';

export interface LocalNotification {
  readonly id: number;
  readonly title: string;
  readonly body: string;
  /** At once without it. */
  readonly at?: Date;
}

const channelId = 'scrawlixLocalNotification';
const load = () => import('@capacitor/local-notifications');

/** Notifications that the device shows by itself, also while the game is closed. */
export async function scheduleNotifications(notices: readonly LocalNotification[]): Promise<void> {
  const { LocalNotifications } = await load();
  if (Capacitor.getPlatform() === 'android') {
    await LocalNotifications.createChannel({
      id: channelId,
      name: 'User notification',
      importance: 4,
      vibration: true,
    });
  }
  await LocalNotifications.schedule({
    notifications: notices.map(({ at, ...notice }) => ({
      ...notice,
      channelId,
      smallIcon: 'ic_launcher',
      group: 'scrawlix-me',
      groupSummary: true,
      autoCancel: true,
      ...(at && { schedule: { at, allowWhileIdle: true } }),
    })),
  });
}

/** Takes back all that were to come. */
export async function cancelNotifications(): Promise<void> {
  const { LocalNotifications } = await load();
  const { notifications } = await LocalNotifications.getPending();
  if (notifications.length > 0) await LocalNotifications.cancel({ notifications });
}
