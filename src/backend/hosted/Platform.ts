import type { FirebaseApp } from 'firebase/app';
import type { AppCheckOptions } from 'firebase/app-check';
import type { Messages, ProviderCredential, SystemNotifications } from '../Backend';
import type { HostedSettings } from './hostedSettings';

/** What browsers and phones do each in a way of their own. */
export interface Platform {
  /** Proves to the project that it hears this game. */
  attestation(settings: HostedSettings): AppCheckOptions['provider'];
  /** Must be called right from the player's tap. Undefined when the player changed their mind. */
  askProvider(
    provider: ProviderCredential['provider'],
    settings: HostedSettings,
  ): Promise<ProviderCredential | undefined>;
  openMessages(app: FirebaseApp, settings: HostedSettings, notices?: SystemNotifications): Messages;
}
