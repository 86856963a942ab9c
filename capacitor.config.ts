import type { CapacitorConfig } from '@capacitor/cli';

/** The phone's shell around the built game. `npm run phone` makes its projects, all below `phone/`. */
const config: CapacitorConfig = {
  appId: 'me.scrawlix.game',
  appName: 'Scrawlix Me',
  webDir: 'phone/game',
  android: { path: 'phone/android' },
  ios: { path: 'phone/ios' },
  // The first colour of the launch picture: nothing flashes between the two.
  backgroundColor: '#1e1e46',
  plugins: {
    // The game takes the launch picture away itself, when its first screen is whole.
    SplashScreen: { launchAutoHide: false },
    SystemBars: { hidden: true },
  },
};

export default config;
