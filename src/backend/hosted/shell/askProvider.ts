import { Capacitor } from '@capacitor/core';
import { FirebaseAuthentication } from '@capacitor-firebase/authentication';
import type { ProviderCredential } from '../../Backend';
import { BackendError } from '../../BackendError';

/** The plugin only gets the credential; the game signs in with it itself. */
const options = { skipNativeAuth: true };
/** The providers' errors when the player cancels. Apple only has a number for it. */
const takenBack = /cancell?ed|AuthorizationError error 1001/i;

/**
 * Without this permission, Facebook gives an iPhone no token that the backend can verify. The system asks the player
 * only once.
 */
async function askToTrack(): Promise<void> {
  if (Capacitor.getPlatform() !== 'ios') return;
  const { status } = await FirebaseAuthentication.requestAppTrackingTransparencyPermission();
  if (status !== 'granted') {
    throw new BackendError('failed-precondition', 'Facebook needs the permission to track', 'tracking');
  }
}

export async function askProvider(
  provider: ProviderCredential['provider'],
): Promise<ProviderCredential | undefined> {
  if (provider === 'facebook.com') await askToTrack();
  try {
    if (provider === 'facebook.com') {
      const scopes = ['user_friends'];
      const { credential } = await FirebaseAuthentication.signInWithFacebook({ ...options, scopes });
      if (credential?.accessToken) return { provider, token: credential.accessToken };
    } else {
      const { credential, user } = await FirebaseAuthentication.signInWithApple(options);
      const name = user?.displayName ?? undefined;
      if (credential?.idToken) return { provider, token: credential.idToken, nonce: credential.nonce, name };
    }
  } catch (error) {
    const reason = error instanceof Error ? error.message : String(error);
    if (takenBack.test(reason)) return undefined;
    throw new BackendError('unavailable', `${provider} could not sign the player in: ${reason}`);
  }
  throw new BackendError('unavailable', `${provider} did not say who the player is`);
}
