import { FirebaseAppCheck } from '@capacitor-firebase/app-check';
import { CustomProvider } from 'firebase/app-check';
import { hour } from '../../../state/durations';
import { phoneMillis } from '../../clock';

/** Proves that requests come from this game, through Play Integrity on Android and App Attest on iOS. */
export function attestation(): CustomProvider {
  let ready: Promise<void> | undefined;
  return new CustomProvider({
    getToken: async () => {
      ready ??= FirebaseAppCheck.initialize({ isTokenAutoRefreshEnabled: true });
      await ready;
      const { token, expireTimeMillis = phoneMillis() + hour } = await FirebaseAppCheck.getToken();
      return { token, expireTimeMillis };
    },
  });
}
