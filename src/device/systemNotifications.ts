import { Capacitor } from '@capacitor/core';
import type { PermissionStatus, SystemNotifications } from '../backend/Backend';

const statuses: Readonly<Record<string, PermissionStatus>> = { granted: 'granted', denied: 'denied' };
const statusOf = (answer: string): PermissionStatus => statuses[answer] ?? 'undetermined';

/** Reads and asks for the phone's or browser's permission to show notifications. */
export const systemNotifications: SystemNotifications = {
  async permission() {
    if (!Capacitor.isNativePlatform()) {
      return typeof Notification === 'undefined' ? 'unavailable' : statusOf(Notification.permission);
    }
    const { LocalNotifications } = await import('@capacitor/local-notifications');
    return statusOf((await LocalNotifications.checkPermissions()).display);
  },
  async requestPermission() {
    if (!Capacitor.isNativePlatform()) {
      return typeof Notification === 'undefined'
        ? 'unavailable'
        : statusOf(await Notification.requestPermission());
    }
    const { LocalNotifications } = await import('@capacitor/local-notifications');
    return statusOf((await LocalNotifications.requestPermissions()).display);
  },
};
