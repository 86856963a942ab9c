import { copyFileSync } from 'node:fs';
import { join } from 'node:path';
import { edit } from './edit';
import type { HostedShell } from './ShellSettings';

const texts = ({ facebookApp, facebookToken }: HostedShell) => `
    <string name="facebook_app_id">${facebookApp}</string>
    <string name="facebook_client_token">${facebookToken}</string>`;

/** Facebook's login page returns to an address that begins with the app's id. */
const parts = ({ facebookApp }: HostedShell) => `
        <meta-data android:name="com.facebook.sdk.ApplicationId" android:value="@string/facebook_app_id" />
        <meta-data android:name="com.facebook.sdk.ClientToken" android:value="@string/facebook_client_token" />
        <meta-data android:name="com.google.firebase.messaging.default_notification_icon" android:resource="@drawable/ic_launcher" />
        <activity android:name="com.facebook.FacebookActivity"
            android:configChanges="keyboard|keyboardHidden|screenLayout|screenSize|orientation" />
        <activity android:name="com.facebook.CustomTabActivity" android:exported="true">
            <intent-filter>
                <action android:name="android.intent.action.VIEW" />
                <category android:name="android.intent.category.DEFAULT" />
                <category android:name="android.intent.category.BROWSABLE" />
                <data android:scheme="fb${facebookApp}" />
            </intent-filter>
        </activity>`;

/** Lets the shell use the phone's part of the hosted project: sign-in, messages and attestation. */
export function joinProjectAndroid(project: string, hosted: HostedShell): void {
  copyFileSync(hosted.projectFile, join(project, 'app/google-services.json'));
  edit(join(project, 'variables.gradle'), [/(?<=ext \{)/, '\n    rgcfaIncludeFacebook = true']);
  const main = join(project, 'app/src/main');
  edit(join(main, 'res/values/strings.xml'), [/(?=\s*<\/resources>)/, texts(hosted)]);
  edit(join(main, 'AndroidManifest.xml'), [/(?=\s*<\/application>)/, parts(hosted)]);
}
