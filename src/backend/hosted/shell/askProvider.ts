import { FirebaseAuthentication } from '@capacitor-firebase/authentication';
import type { ProviderCredential } from '../../Backend';
import { BackendError } from '../../BackendError';

/** The phone signs nobody in: the game does so itself with what the provider says. */
const options = { skipNativeAuth: true };
/** What the providers call a player who changed their mind; Apple has no more than a number for it. */
const takenBack = /cancell?ed|AuthorizationError error 1001/i;

export async function askProvider(
  provider: ProviderCredential['provider'],
): Promise<ProviderCredential | undefined> {
  try {
    if (provider === 'facebook.com') {
      const scopes = ['user_friends'];
      const { credential } = await FirebaseAuthentication.signInWithFacebook({ ...options, scopes });
      if (credential?.accessToken) return { provider, token: credential.accessToken };
    } else {
      const { credential } = await FirebaseAuthentication.signInWithApple(options);
      if (credential?.idToken) return { provider, token: credential.idToken, nonce: credential.nonce };
    }
  } catch (error) {
    const reason = error instanceof Error ? error.message : String(error);
    if (takenBack.test(reason)) return undefined;
    throw new BackendError('unavailable', `${provider} could not sign the player in: ${reason}`);
  }
  throw new BackendError('unavailable', `${provider} did not say who the player is`);
}
