import { existsSync, readFileSync } from 'node:fs';
import type { CapacitorConfig } from '@capacitor/cli';

const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8')) as {
  dependencies: Readonly<Record<string, string>>;
};

/** The services of a hosted project end a shell that doesn't know the project: such a shell goes without them. */
const pluginsWith = (projectFile: string) =>
  Object.keys(dependencies).filter(
    (name) => existsSync(projectFile) || !name.startsWith('@capacitor-firebase/'),
  );

/** The phone's shell around the built game. `npm run phone` makes its projects, all below `phone/`. */
const config: CapacitorConfig = {
  appId: 'me.scrawlix.game',
  appName: 'Scrawlix Me',
  webDir: 'phone/game',
  android: { path: 'phone/android', includePlugins: pluginsWith('phone/android/app/google-services.json') },
  ios: { path: 'phone/ios', includePlugins: pluginsWith('phone/ios/App/App/GoogleService-Info.plist') },
  // The first colour of the launch picture: nothing flashes between the two.
  backgroundColor: '#1e1e46',
  plugins: {
    // The game takes the launch picture away itself, when its page shows the same one.
    SplashScreen: { launchAutoHide: false },
    SystemBars: { hidden: true },
    FirebaseAuthentication: { skipNativeAuth: true, providers: ['apple.com', 'facebook.com'] },
    // Whoever looks at the game is told by the game itself.
    FirebaseMessaging: { presentationOptions: [] },
  },
  experimental: {
    ios: {
      spm: {
        // Their folders have the names of other packages.
        packageOptions: {
          '@capacitor-firebase/app-check': { symlink: true },
          '@capacitor-firebase/authentication': { symlink: true },
          '@capacitor-firebase/messaging': { symlink: true },
        },
      },
    },
  },
};

export default config;
