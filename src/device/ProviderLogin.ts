import type { ProviderCredential } from '../backend/Backend';

type Provider = ProviderCredential['provider'];

/** The sign-in pages of other services, and what they tell about the player afterwards. */
export interface ProviderLogin {
  /** Opens the provider's page; nothing when the player leaves it without signing in. */
  signIn(provider: Provider): Promise<ProviderCredential | undefined>;
  readonly isLinkedToFacebook: boolean;
  /** Ids of Facebook friends; none without a Facebook login. */
  facebookFriendIds(): Promise<readonly string[]>;
  /** Forgets what the providers told. */
  logOut(): void;
}

const friendsKey = 'provider.facebookFriends';

/** Remembers on this device who the Facebook friends are, until the player signs out. */
export class DeviceProviderLogin implements ProviderLogin {
  constructor(
    private readonly ask: (provider: Provider) => Promise<ProviderCredential | undefined>,
    private readonly storage: Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>,
  ) {}

  get isLinkedToFacebook(): boolean {
    return this.storage.getItem(friendsKey) !== null;
  }

  async facebookFriendIds(): Promise<readonly string[]> {
    return textsIn(JSON.parse(this.storage.getItem(friendsKey) ?? '[]'));
  }

  logOut(): void {
    this.storage.removeItem(friendsKey);
  }

  async signIn(provider: Provider): Promise<ProviderCredential | undefined> {
    const credential = await this.ask(provider);
    if (credential && provider === 'facebook.com') {
      this.storage.setItem(friendsKey, JSON.stringify(friendsIn(credential.token)));
    }
    return credential;
  }
}

/** The token says who signed in and with whom they are friends; the backend checks its signature. */
function friendsIn(token: string): string[] {
  const body = token.split('.')[0] ?? '';
  const bytes = Uint8Array.from(atob(body.replaceAll('-', '+').replaceAll('_', '/')), (char) =>
    char.charCodeAt(0),
  );
  return textsIn(JSON.parse(new TextDecoder().decode(bytes))?.friends);
}

const textsIn = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((entry) => typeof entry === 'string') : [];
