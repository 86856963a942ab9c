import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { edit } from './edit';
import { joinProjectIos, projectEntitlements } from './joinProjectIos';
import type { ShellSettings } from './ShellSettings';

/** What iOS shows when the game asks for something for the first time. */
const reasons = {
  NSCameraUsageDescription: 'Take a photo for your profile picture.',
  NSPhotoLibraryUsageDescription: 'Choose a photo for your profile picture.',
  NSPhotoLibraryAddUsageDescription: 'Keep drawings that you like among your photos.',
  NSUserTrackingUsageDescription: 'Ads can then show what may interest you.',
};

const invitations = (host: string) => `	<key>com.apple.developer.associated-domains</key>
	<array>
		<string>applinks:${host}</string>
	</array>
`;

const entitlements = (entries: string) => `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
${entries}</dict>
</plist>
`;

/** Makes Capacitor's new project ours. */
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
  if (hosted) joinProjectIos(project, hosted);
  const entries = [linkHost && invitations(linkHost), hosted && projectEntitlements].filter(Boolean);
  if (entries.length === 0) return;
  writeFileSync(join(app, 'App.entitlements'), entitlements(entries.join('')));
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
