/** Opens the phone's settings for this app's notifications. Returns false if that isn't possible. */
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
