/** Opens what the phone's system lets the player decide about this app's notifications. False when it can't. */
export async function openNotificationSettings(): Promise<boolean> {
  try {
    const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings');
    const { status } = await NativeSettings.open({
      optionAndroid: AndroidSettings.AppNotification,
      optionIOS: IOSSettings.AppNotification,
    });
    return status;
  } catch (error) {
    console.error('The settings cannot be opened', error);
    return false;
  }
}
