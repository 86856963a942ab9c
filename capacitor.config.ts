/** The phone's shell around the built game. Its Android and iOS projects are made with Capacitor's command line. */
const config = {
  appId: 'me.scrawlix.game',
  appName: 'Scrawlix Me',
  webDir: 'dist',
  plugins: {
    // The game takes the launch picture away itself, when its first screen is whole.
    SplashScreen: { launchAutoHide: false },
  },
};

export default config;
