import { createHash, createHmac, timingSafeEqual } from 'node:crypto';
import type { ProviderCredential } from '../../src/backend/Backend';
import { BackendError } from '../../src/backend/BackendError';

/** What a provider says about a person. */
export interface ProviderIdentity {
  readonly provider: ProviderCredential['provider'];
  readonly subject: string;
  readonly name: string;
  readonly email?: string;
  readonly photo?: string;
  /** Provider ids of friends. */
  readonly friends: readonly string[];
}

const lifetime = 5 * 60 * 1000;

/** Makes and checks the signed texts with which a provider vouches for somebody. */
export class ProviderTokens {
  constructor(
    private readonly secret: string,
    private readonly clock: () => number,
  ) {}

  /** `nonceDigest` is what the game sent to the provider; the nonce itself comes with the credential. */
  issue(identity: ProviderIdentity, nonceDigest?: string): string {
    const body = JSON.stringify({ ...identity, nonceDigest, expires: this.clock() + lifetime });
    const text = Buffer.from(body).toString('base64url');
    return `${text}.${this.sign(text)}`;
  }

  check(credential: ProviderCredential): ProviderIdentity {
    const [text = '', signature = ''] = credential.token.split('.');
    const wanted = Buffer.from(this.sign(text));
    const given = Buffer.from(signature);
    if (wanted.length !== given.length || !timingSafeEqual(wanted, given)) refuse();
    const { nonceDigest, expires, ...identity } = JSON.parse(Buffer.from(text, 'base64url').toString());
    const nonceFits = nonceDigest === undefined || nonceDigest === sha256(credential.nonce ?? '');
    if (identity.provider !== credential.provider || expires < this.clock() || !nonceFits) refuse();
    return identity;
  }

  private sign(text: string): string {
    return createHmac('sha256', this.secret).update(text).digest('base64url');
  }
}

const sha256 = (text: string) => createHash('sha256').update(text).digest('hex');

function refuse(): never {
  throw new BackendError('unauthenticated', 'The credential is not valid');
}
