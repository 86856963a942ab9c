import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { edit } from './edit';
import { joinProjectIos, projectEntitlements } from './joinProjectIos';
import { listIosResource } from './listIosResource';
import type { ShellSettings } from './ShellSettings';

/** Texts that iOS shows when the game first asks for a permission. */
const reasons = {
  NSCameraUsageDescription: 'Take a photo for your profile picture.',
  NSPhotoLibraryUsageDescription: 'Choose a photo for your profile picture.',
  NSPhotoLibraryAddUsageDescription: 'Keep drawings that you like among your photos.',
  NSUserTrackingUsageDescription: 'Facebook can then sign you in, and ads show what may interest you.',
};

const invitations = (host: string) => `	<key>com.apple.developer.associated-domains</key>
	<array>
		<string>applinks:${host}</string>
	</array>
`;

const propertyList = (entries: string) => `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
${entries}</dict>
</plist>
`;

/** Reasons that the store requires for these interfaces: the game's settings, and files in its own folders. */
const accessedApis = { UserDefaults: 'CA92.1', FileTimestamp: 'C617.1' };
const privacyManifest = propertyList(`	<key>NSPrivacyAccessedAPITypes</key>
	<array>
${Object.entries(accessedApis)
  .map(
    ([api, reason]) => `		<dict>
			<key>NSPrivacyAccessedAPIType</key>
			<string>NSPrivacyAccessedAPICategory${api}</string>
			<key>NSPrivacyAccessedAPITypeReasons</key>
			<array><string>${reason}</string></array>
		</dict>`,
  )
  .join('\n')}
	</array>
`);

/** Turns Capacitor's new project into the game's. */
export function customizeIosProject(project: string, { linkHost, adApp, hosted }: ShellSettings): void {
  const app = join(project, 'App/App');
  const texts = Object.entries({ ...reasons, GADApplicationIdentifier: adApp });
  edit(
    join(app, 'Info.plist'),
    [
      /(<key>UISupportedInterfaceOrientations<\/key>\s*<array>).*?(<\/array>)/s,
      '$1<string>UIInterfaceOrientationPortrait</string>$2',
    ],
    [
      /(<key>UISupportedInterfaceOrientations~ipad<\/key>\s*<array>).*?(<\/array>)/s,
      '$1<string>UIInterfaceOrientationPortrait</string>$2',
    ],
    [
      /(?=<\/dict>\s*<\/plist>)/,
      `${texts.map(([key, text]) => `	<key>${key}</key>\n	<string>${text}</string>\n`).join('')}\
	<key>SKAdNetworkItems</key>
	<array><dict><key>SKAdNetworkIdentifier</key><string>cstr6suwn9.skadnetwork</string></dict></array>
	<key>UIRequiresFullScreen</key>
	<true/>
	<key>UIStatusBarHidden</key>
	<true/>
`,
    ],
  );
  writeFileSync(join(app, 'PrivacyInfo.xcprivacy'), privacyManifest);
  listIosResource(project, 'PrivacyInfo.xcprivacy', '5C7A91E0F1D24B3A8E00001');
  if (hosted) joinProjectIos(project, hosted);
  const entitlements = invitations(linkHost) + (hosted ? projectEntitlements : '');
  writeFileSync(join(app, 'App.entitlements'), propertyList(entitlements));
  edit(join(project, 'App/App.xcodeproj/project.pbxproj'), [
    /(?=INFOPLIST_FILE = )/g,
    'CODE_SIGN_ENTITLEMENTS = App/App.entitlements;\n				',
  ]);
}

export function numberIos(project: string, version: string, build: number): void {
  edit(
    join(project, 'App/App.xcodeproj/project.pbxproj'),
    [/CURRENT_PROJECT_VERSION = [^;]*/g, `CURRENT_PROJECT_VERSION = ${build}`],
    [/MARKETING_VERSION = [^;]*/g, `MARKETING_VERSION = ${version}`],
  );
}
