import type { FirebaseApp } from 'firebase/app';
import type { AppCheckOptions } from 'firebase/app-check';
import type { Persistence } from 'firebase/auth';
import type { Messages, ProviderCredential, SystemNotifications } from '../Backend';
import type { HostedSettings } from './hostedSettings';

/** Functions that browsers and phone apps implement differently. */
export interface Platform {
  /** Where the sign-in is saved: in the first place that can be used. What another one holds moves there. */
  readonly signInPlaces: Persistence[];
  /** Proves to the project that requests come from this game. */
  attestation(settings: HostedSettings): AppCheckOptions['provider'];
  /** Must be called directly in the handler of the player's tap. Resolves to undefined if the player cancels. */
  askProvider(
    provider: ProviderCredential['provider'],
    settings: HostedSettings,
  ): Promise<ProviderCredential | undefined>;
  openMessages(app: FirebaseApp, settings: HostedSettings, notices?: SystemNotifications): Messages;
}
