import { readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { edit } from './edit';
import { joinProjectAndroid } from './joinProjectAndroid';
import type { ShellSettings } from './ShellSettings';

/** Android shows notification icons in one colour: only the outline counts. */
const noticeIcon = `<vector xmlns:android="http://schemas.android.com/apk/res/android"
    android:width="24dp" android:height="24dp" android:viewportWidth="64" android:viewportHeight="64">
    <path android:fillColor="#FFFFFF" android:pathData="M12,52l4,-14L42,12l10,10 -26,26z" />
</vector>
`;

/** Links are compared with the host alone: one with a port would never match. */
const invitations = (host: string) => `
            <intent-filter android:autoVerify="true">
                <action android:name="android.intent.action.VIEW" />
                <category android:name="android.intent.category.DEFAULT" />
                <category android:name="android.intent.category.BROWSABLE" />
                <data android:scheme="https" android:host="${host.replace(/:\d+$/, '')}" android:path="/invite" />
            </intent-filter>
`;

/**
 * Android restores an app together with the link or notification that once opened it, even days later. Its bars, once
 * hidden, would come back to stay at the first swipe from the edge, and on older phones at the first touch.
 */
const activity = `import android.content.Intent;
import android.os.Bundle;
import androidx.core.view.WindowCompat;
import androidx.core.view.WindowInsetsControllerCompat;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {

    @Override
    protected void onCreate(Bundle savedInstanceState) {
        boolean isFromHistory = (getIntent().getFlags() & Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0;
        if (savedInstanceState != null || isFromHistory) setIntent(new Intent(Intent.ACTION_MAIN));
        super.onCreate(savedInstanceState);
        WindowCompat.getInsetsController(getWindow(), getWindow().getDecorView())
            .setSystemBarsBehavior(WindowInsetsControllerCompat.BEHAVIOR_SHOW_TRANSIENT_BARS_BY_SWIPE);
    }
}
`;

/**
 * Turns Capacitor's new project into the game's. Plugins bring their own permissions; photos are taken by the phone's
 * own camera app, which needs none.
 */
export function customizeAndroidProject(project: string, { linkHost, adApp, hosted }: ShellSettings): void {
  const main = join(project, 'app/src/main');
  edit(
    join(main, 'AndroidManifest.xml'),
    [/(android:name="\.MainActivity")/, '$1\n            android:screenOrientation="portrait"'],
    [/(?=\s*<\/activity>)/, invitations(linkHost)],
    [
      /(?=\s*<\/application>)/,
      `\n        <meta-data android:name="com.google.android.gms.ads.APPLICATION_ID" android:value="${adApp}" />`,
    ],
  );
  // Its folder is named after the app's id.
  const code = readdirSync(main, { recursive: true, encoding: 'utf8' });
  edit(join(main, code.find((path) => path.endsWith('MainActivity.java'))!), [/import .*/s, activity]);
  edit(join(main, 'res/values/ic_launcher_background.xml'), [/#FFFFFF/, '#B9A0FF']);
  edit(
    join(main, 'res/values/styles.xml'),
    [
      /(<item name="android:background">@drawable\/splash<\/item>)/,
      '$1\n        <item name="windowSplashScreenBackground">#1E1E46</item>',
    ],
    // Shows beside the camera's notch, and above a keyboard that is still coming.
    [
      /(<item name="android:background">@null<\/item>)/,
      '$1\n        <item name="android:windowBackground">#1E1E46</item>',
    ],
  );
  // `src/device/localNotifications.ts` refers to this file name.
  writeFileSync(join(main, 'res/drawable/ic_launcher.xml'), noticeIcon);
  if (hosted) joinProjectAndroid(project, hosted);
}

export function numberAndroid(project: string, version: string, build: number): void {
  edit(
    join(project, 'app/build.gradle'),
    [/versionCode \d+/, `versionCode ${build}`],
    [/versionName "[^"]*"/, `versionName "${version}"`],
  );
}
