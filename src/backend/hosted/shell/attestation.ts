import { FirebaseAppCheck } from '@capacitor-firebase/app-check';
import { CustomProvider } from 'firebase/app-check';
import { hour } from '../../../state/durations';
import { loadOnce } from '../../../state/loadOnce';
import { phoneMillis } from '../../clock';

/** Proves that requests come from this game, through Play Integrity on Android and App Attest on iOS. */
export function attestation(): CustomProvider {
  const start = loadOnce(() => FirebaseAppCheck.initialize({ isTokenAutoRefreshEnabled: true }));
  return new CustomProvider({
    getToken: async () => {
      await start();
      const { token, expireTimeMillis = phoneMillis() + hour } = await FirebaseAppCheck.getToken();
      return { token, expireTimeMillis };
    },
  });
}
