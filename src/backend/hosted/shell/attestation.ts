import { FirebaseAppCheck } from '@capacitor-firebase/app-check';
import { CustomProvider } from 'firebase/app-check';

const hour = 3_600_000;

/** The phone vouches for the game: by Play Integrity on Android, by App Attest on iOS. */
export function attestation(): CustomProvider {
  const ready = FirebaseAppCheck.initialize({ isTokenAutoRefreshEnabled: true });
  return new CustomProvider({
    getToken: async () => {
      await ready;
      const { token, expireTimeMillis = Date.now() + hour } = await FirebaseAppCheck.getToken();
      return { token, expireTimeMillis };
    },
  });
}
