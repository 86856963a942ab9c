import { spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { customizeAndroidProject, numberAndroid } from './customizeAndroidProject';
import { customizeIosProject, numberIos } from './customizeIosProject';
import { readHostedShell } from './readHostedShell';

const folder = mkdtempSync(join(tmpdir(), 'shells-'));
afterAll(() => rmSync(folder, { recursive: true }));
const read = (path: string) => readFileSync(join(folder, path), 'utf8');

/** Unpacks the template of Capacitor's new projects, which another version may change. */
function unpack(template: string, place = folder): void {
  const archive = join('node_modules/@capacitor/cli/assets', `${template}-template.tar.gz`);
  mkdirSync(place, { recursive: true });
  expect(spawnSync('tar', ['-xzf', archive, '-C', place]).status).toBe(0);
}

/** Expects the three entries that an iOS project needs for a file: its definition, its folder and its build phase. */
function expectPacked(project: string, file: string): void {
  const definition = project.split('\n').find((line) => line.includes(`/* ${file} */ = `));
  const id = definition?.trim().split(' ')[0] ?? file;
  expect(project.split(id)).toHaveLength(4);
}

test('A new Android project becomes the game: upright, with its links, ads and version', () => {
  unpack('android');
  customizeAndroidProject(folder, { linkHost: 'play.example.org:8443', adApp: 'ad-app' });
  numberAndroid(folder, '1.2.3', 10203);
  const manifest = read('app/src/main/AndroidManifest.xml');
  expect(manifest).toMatch(/<activity[^>]*android:screenOrientation="portrait"/);
  expect(manifest).toMatch(
    /host="play\.example\.org"[\s\S]*<\/activity>[\s\S]*APPLICATION_ID" android:value="ad-app"/,
  );
  expect(read('app/build.gradle')).toMatch(/versionCode 10203\s+versionName "1\.2\.3"/);
});

test('A new iOS project becomes the game', () => {
  unpack('ios-spm');
  customizeIosProject(folder, { linkHost: 'play.example.org', adApp: 'ad-app' });
  numberIos(folder, '1.2.3', 10203);
  const info = read('App/App/Info.plist');
  expect(info).not.toContain('Landscape');
  expect(info).toMatch(/<key>GADApplicationIdentifier<\/key>\s*<string>ad-app/);
  expect(read('App/App/App.entitlements')).toContain('applinks:play.example.org');
  const project = read('App/App.xcodeproj/project.pbxproj');
  expect(project.match(/MARKETING_VERSION = 1\.2\.3;/g)).toHaveLength(2);
  expectPacked(project, 'PrivacyInfo.xcprivacy');
  expect(read('App/App/PrivacyInfo.xcprivacy')).toMatch(/UserDefaults[\s\S]*CA92\.1[\s\S]*FileTimestamp/);
  expect(project.match(/CODE_SIGN_ENTITLEMENTS = App\/App\.entitlements;/g)).toHaveLength(2);
});

test('A shell for a hosted project uses the phone’s own services for sign-in, messages and attestation', () => {
  const settings = { facebookApp: '123' };
  const environment = (file: string) => ({ PROJECT_FILE: join(folder, file), FACEBOOK_TOKEN: 'abc' });
  const [forAndroid, forIos] = ['google-services.json', 'GoogleService-Info.plist'] as const;
  expect(() => readHostedShell(settings, forAndroid, {})).toThrow(/PROJECT_FILE[\s\S]*FACEBOOK_TOKEN/);
  expect(() => readHostedShell(settings, forAndroid, environment(forAndroid))).toThrow('PROJECT_FILE');
  for (const file of [forAndroid, forIos]) writeFileSync(join(folder, file), 'what the console says');

  const [android, ios] = [join(folder, 'hosted-android'), join(folder, 'hosted-ios')];
  unpack('android', android);
  const shell = { linkHost: 'play.example.org', adApp: 'ad-app' };
  customizeAndroidProject(android, {
    ...shell,
    hosted: readHostedShell(settings, forAndroid, environment(forAndroid)),
  });
  expect(read('hosted-android/app/google-services.json')).toBe('what the console says');
  expect(read('hosted-android/variables.gradle')).toMatch(/ext \{\s+rgcfaIncludeFacebook = true/);
  expect(read('hosted-android/app/src/main/AndroidManifest.xml')).toMatch(
    /scheme="fb123"[\s\S]*<\/application>/,
  );

  unpack('ios-spm', ios);
  customizeIosProject(ios, { ...shell, hosted: readHostedShell(settings, forIos, environment(forIos)) });
  expect(read('hosted-ios/App/App/App.entitlements')).toMatch(/aps-environment[\s\S]*appattest/);
  expect(read('hosted-ios/App/App/AppDelegate.swift')).toMatch(/didRegisterForRemote[\s\S]*\n\}\s*$/);
  expect(read('hosted-ios/App/App/SceneDelegate.swift')).toMatch(
    /makeKeyAndVisible\(\)[\s\S]*notificationResponse[\s\S]*openURLContexts/,
  );
  expectPacked(read('hosted-ios/App/App.xcodeproj/project.pbxproj'), 'GoogleService-Info.plist');
});
