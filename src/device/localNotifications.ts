import { Capacitor } from '@capacitor/core';
import { startMessageWorker } from '../backend/startMessageWorker';

export interface LocalNotification {
  readonly id: number;
  readonly title: string;
  readonly body: string;
  /** Time at which it shows. Without it, it shows at once. */
  readonly at?: Date;
}

const channelId = 'scrawlixLocalNotification';
const load = () => import('@capacitor/local-notifications');

/** Schedules notifications that the device shows by itself, even while the game is closed. */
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
      autoCancel: true,
      // Android opens its settings for whoever schedules to the second without having been allowed to.
      isExactNotification: false,
      // Of several summaries of a group, Android shows only the latest: right for reminders, but not for news.
      ...(at && { schedule: { at, allowWhileIdle: true }, group: 'scrawlix-me', groupSummary: true }),
    })),
  });
}

/** Shows a notification at once, in place of the last one with this id, or in browsers with this tag. */
export async function showNotification(notice: LocalNotification, tag: string): Promise<void> {
  if (Capacitor.isNativePlatform()) return scheduleNotifications([notice]);
  // Browsers on phones show notifications only through a service worker.
  const worker = await startMessageWorker();
  // Browsers keep the last one until it's tapped, and would replace it without a sound.
  const inPlace = { tag, renotify: true };
  await worker.showNotification(notice.title, { body: notice.body, ...inPlace, data: {} });
}

/** Cancels all scheduled notifications. */
export async function cancelNotifications(): Promise<void> {
  const { LocalNotifications } = await load();
  const { notifications } = await LocalNotifications.getPending();
  if (notifications.length > 0) await LocalNotifications.cancel({ notifications });
}
