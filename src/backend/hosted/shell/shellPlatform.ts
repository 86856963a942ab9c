import { Preferences } from '@capacitor/preferences';
import { browserLocalPersistence, indexedDBLocalPersistence } from 'firebase/auth';
import type { Platform } from '../Platform';
import { savedIn } from '../savedIn';
import { askProvider } from './askProvider';
import { attestation } from './attestation';
import { ShellMessages } from './ShellMessages';

/** Phones that run out of room delete what an app's page has stored, but not the app's settings. */
const appSettings = savedIn({
  getItem: async (key) => (await Preferences.get({ key })).value,
  setItem: (key, value) => Preferences.set({ key, value }),
  removeItem: (key) => Preferences.remove({ key }),
});

/** Uses the phone's own services, for builds that run as an app. */
export const shellPlatform: Platform = {
  // Earlier versions saved the sign-in in one of the others.
  signInPlaces: [appSettings, indexedDBLocalPersistence, browserLocalPersistence],
  attestation,
  askProvider,
  openMessages: (_app, _settings, notices) => new ShellMessages(notices),
};
