import type { ProviderCredential } from '../backend/Backend';

type Provider = ProviderCredential['provider'];

/** The sign-in pages of other services. */
export interface ProviderLogin {
  /** Opens the provider's page; nothing when the player leaves it without signing in. */
  signIn(provider: Provider): Promise<ProviderCredential | undefined>;
  readonly isLinkedToFacebook: boolean;
  /** Forgets what the providers told. */
  logOut(): void;
}

const linkedKey = 'provider.facebook';

/** Remembers on this device that Facebook is linked, until the player signs out. */
export class DeviceProviderLogin implements ProviderLogin {
  constructor(
    private readonly ask: (provider: Provider) => Promise<ProviderCredential | undefined>,
    private readonly storage: Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>,
  ) {}

  get isLinkedToFacebook(): boolean {
    return this.storage.getItem(linkedKey) !== null;
  }

  logOut(): void {
    this.storage.removeItem(linkedKey);
  }

  async signIn(provider: Provider): Promise<ProviderCredential | undefined> {
    const credential = await this.ask(provider);
    if (credential && provider === 'facebook.com') this.storage.setItem(linkedKey, 'yes');
    return credential;
  }
}
