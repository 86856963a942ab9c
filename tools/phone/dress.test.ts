import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { dressAndroid, numberAndroid } from './dressAndroid';
import { dressIos, numberIos } from './dressIos';

const folder = mkdtempSync(join(tmpdir(), 'shells-'));
afterAll(() => rmSync(folder, { recursive: true }));
const read = (path: string) => readFileSync(join(folder, path), 'utf8');

/** What Capacitor starts a new project from: another version may look different. */
function unpack(template: string): void {
  const archive = join('node_modules/@capacitor/cli/assets', `${template}-template.tar.gz`);
  expect(spawnSync('tar', ['-xzf', archive, '-C', folder]).status).toBe(0);
}

test('A new Android project becomes the game: upright, with its links, ads and version', () => {
  unpack('android');
  dressAndroid(folder, { linkHost: 'play.example.org', adApp: 'ad-app' });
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
  dressIos(folder, { linkHost: 'play.example.org', adApp: 'ad-app' });
  numberIos(folder, '1.2.3', 10203);
  const info = read('App/App/Info.plist');
  expect(info).not.toContain('Landscape');
  expect(info).toMatch(/<key>GADApplicationIdentifier<\/key>\s*<string>ad-app/);
  expect(read('App/App/App.entitlements')).toContain('applinks:play.example.org');
  const project = read('App/App.xcodeproj/project.pbxproj');
  expect(project.match(/MARKETING_VERSION = 1\.2\.3;/g)).toHaveLength(2);
  expect(project.match(/CODE_SIGN_ENTITLEMENTS = App\/App\.entitlements;/g)).toHaveLength(2);
});
