import { copyFileSync } from 'node:fs';
import { join } from 'node:path';
import { edit } from './edit';
import { listIosResource } from './listIosResource';
import type { HostedShell } from './ShellSettings';

export const iosProjectFile = 'GoogleService-Info.plist';
export const projectEntitlements = `	<key>aps-environment</key>
	<string>development</string>
	<key>com.apple.developer.applesignin</key>
	<array>
		<string>Default</string>
	</array>
	<key>com.apple.developer.devicecheck.appattest-environment</key>
	<string>production</string>
`;

const facebook = ({ facebookApp, facebookToken }: HostedShell) => `	<key>FacebookAppID</key>
	<string>${facebookApp}</string>
	<key>FacebookClientToken</key>
	<string>${facebookToken}</string>
	<key>FacebookDisplayName</key>
	<string>Scrawlix Me</string>
	<key>LSApplicationQueriesSchemes</key>
	<array><string>fbapi</string></array>
	<key>CFBundleURLTypes</key>
	<array><dict><key>CFBundleURLSchemes</key><array><string>fb${facebookApp}</string></array></dict></array>
`;

/** Passes the phone's token for messages on to the plugin that waits for it. */
const messages = `
    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }

    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }
`;

const facebookImport = [/(?<=import Capacitor\n)/, 'import FBSDKCoreKit\n'] as const;
const facebookStart = `
        ApplicationDelegate.shared.application(application, didFinishLaunchingWithOptions: launchOptions)`;
/** Facebook's app returns the player to one of the game's addresses. */
const comingBack = `
        if let url = URLContexts.first?.url {
            ApplicationDelegate.shared.application(UIApplication.shared, open: url, sourceApplication: nil, annotation: nil)
        }`;

/** The message whose notification has started the app comes only here, before the plugin can listen for it. */
const openingMessage = `

        if let response = connectionOptions.notificationResponse {
            let game = window?.rootViewController as? CAPBridgeViewController
            game?.bridge?.notificationRouter.userNotificationCenter(
                UNUserNotificationCenter.current(), didReceive: response, withCompletionHandler: {})
        }`;

/** Lets the shell use the phone's part of the hosted project: sign-in, messages and attestation. */
export function joinProjectIos(project: string, hosted: HostedShell): void {
  const app = join(project, 'App/App');
  copyFileSync(hosted.projectFile, join(app, iosProjectFile));
  listIosResource(project, iosProjectFile, '5C7A91E0F1D24B3A8E00000');
  edit(join(app, 'Info.plist'), [/(?=<\/dict>\s*<\/plist>)/, facebook(hosted)]);
  edit(
    join(app, 'AppDelegate.swift'),
    facebookImport,
    [/(?=\s*\/\/ Override point for customization)/, facebookStart],
    [/(?=\}\s*$)/, messages],
  );
  edit(
    join(app, 'SceneDelegate.swift'),
    facebookImport,
    [/(?<=import UIKit\n)/, 'import UserNotifications\n'],
    [/(?<=willConnectTo: session, options: connectionOptions\))/, openingMessage],
    [/(?<=openURLContexts URLContexts: Set<UIOpenURLContext>\) \{)/, comingBack],
  );
}
