import { createHash } from 'node:crypto';
import type { ProviderCredential } from '../../src/backend/Backend';
import { BackendError } from '../../src/backend/BackendError';
import { SignedTexts } from './SignedTexts';

/** A person's data from a provider. */
export interface ProviderIdentity {
  readonly provider: ProviderCredential['provider'];
  readonly subject: string;
  readonly name: string;
  readonly email?: string;
  readonly photo?: string;
  /** The friends' ids at the provider. */
  readonly friends: readonly string[];
}

const lifetime = 5 * 60 * 1000;

/** Creates and checks the tokens by which a provider confirms who somebody is. */
export class ProviderTokens {
  private readonly texts: SignedTexts<{ identity: ProviderIdentity; nonceDigest?: string }>;

  constructor(secret: string, clock: () => number) {
    this.texts = new SignedTexts(secret, clock, lifetime);
  }

  /**
   * `nonceDigest` is the hash that the game has sent to the provider. The nonce itself comes later, with the
   * credential.
   */
  issue(identity: ProviderIdentity, nonceDigest?: string): string {
    return this.texts.issue({ identity, nonceDigest });
  }

  check({ provider, token, nonce }: ProviderCredential): ProviderIdentity {
    const { identity, nonceDigest } = this.texts.read(token) ?? {};
    const nonceFits = nonceDigest === undefined || nonceDigest === sha256(String(nonce));
    if (!identity || identity.provider !== provider || !nonceFits) {
      throw new BackendError('unauthenticated', 'The credential is not valid');
    }
    return identity;
  }
}

const sha256 = (text: string) => createHash('sha256').update(text).digest('hex');
