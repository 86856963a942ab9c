import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import type { ProviderCredential } from '../Backend';
import { BackendError } from '../BackendError';
import { randomId } from '../shared/protocol';

/** By which name each provider knows the game. */
export interface ProviderApps {
  readonly facebookApp: string;
  readonly appleService: string;
}

interface Asked {
  readonly state: string;
  readonly nonce: string;
  /** Where the provider sends the player back to. */
  readonly back: string;
}

/** How windows of the game speak with each other. */
const channelName = 'provider';
/** What was answered last may still be on its way when the window is gone. */
const closeGracePeriod = 1000;

/**
 * Opens the provider's own sign-in page in a window. That window comes back to the game's address, where
 * `returnProviderResponse` hands on what the provider said. Must be called right from the player's tap, or browsers
 * keep the window shut.
 */
export async function askProvider(
  provider: ProviderCredential['provider'],
  apps: ProviderApps,
): Promise<ProviderCredential | undefined> {
  const asked: Asked = { state: randomId(32), nonce: randomId(32), back: `${location.origin}/` };
  const page = window.open(signInAddress(provider, apps, asked), 'provider', 'popup,width=480,height=720');
  if (!page) throw new BackendError('failed-precondition', 'The browser keeps the sign-in page shut');
  const channel = new BroadcastChannel(channelName);
  let closed: ReturnType<typeof setInterval> | undefined;
  try {
    const answer = await new Promise<string>((resolve) => {
      channel.onmessage = ({ data }) => {
        if (typeof data === 'string' && answerTo(asked.state, data)) resolve(data);
      };
      closed = setInterval(() => page.closed && setTimeout(() => resolve(''), closeGracePeriod), 300);
    });
    return credentialIn(answer, provider, asked);
  } finally {
    clearInterval(closed);
    channel.close();
    page.close();
  }
}

/** In the window that the provider sent back: hands its answer on and is done. */
export function returnProviderResponse(): boolean {
  const answer = `${location.search.slice(1)}&${location.hash.slice(1)}`;
  const said = new URLSearchParams(answer);
  const isAnswer = window.name === 'provider' && said.has('state');
  if (!isAnswer) return false;
  new BroadcastChannel(channelName).postMessage(answer);
  window.close();
  return true;
}

export function signInAddress(
  provider: ProviderCredential['provider'],
  { facebookApp, appleService }: ProviderApps,
  { state, nonce, back }: Asked,
): string {
  const isFacebook = provider === 'facebook.com';
  const app = isFacebook ? facebookApp : appleService;
  if (!app) throw new BackendError('failed-precondition', `This build does not know its app at ${provider}`);
  const common = { client_id: app, redirect_uri: back, state };
  if (isFacebook) {
    const wishes = { response_type: 'token', scope: 'public_profile,email,user_friends' };
    return `https://www.facebook.com/dialog/oauth?${new URLSearchParams({ ...common, ...wishes })}`;
  }
  // Only the digest leaves the game, so what comes back is of use to nobody else.
  const digest = bytesToHex(sha256(utf8ToBytes(nonce)));
  const wishes = { response_type: 'code id_token', response_mode: 'fragment', nonce: digest };
  return `https://appleid.apple.com/auth/authorize?${new URLSearchParams({ ...common, ...wishes })}`;
}

/** Undefined for what belongs to another question. */
function answerTo(state: string, answer: string): URLSearchParams | undefined {
  const said = new URLSearchParams(answer);
  return said.get('state') === state ? said : undefined;
}

/** Nothing when the player changed their mind. */
export function credentialIn(
  answer: string,
  provider: ProviderCredential['provider'],
  { state, nonce }: Pick<Asked, 'state' | 'nonce'>,
): ProviderCredential | undefined {
  const said = answerTo(state, answer);
  const token = said?.get(provider === 'facebook.com' ? 'access_token' : 'id_token');
  if (token) return { provider, token, ...(provider === 'apple.com' && { nonce }) };
  const problem = said?.get('error');
  if (!problem || ['access_denied', 'user_cancelled_authorize'].includes(problem)) return undefined;
  throw new BackendError('unavailable', `${provider} could not sign the player in: ${problem}`);
}
