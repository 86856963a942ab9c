import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import type { ProviderCredential } from '../Backend';
import { BackendError } from '../BackendError';
import { randomId } from '../shared/protocol';

/** Ids under which the game is registered with the providers. */
export interface ProviderApps {
  readonly facebookApp: string;
  readonly appleService: string;
}

interface Asked {
  readonly state: string;
  readonly nonce: string;
  /** URL to which the provider returns the player. */
  readonly back: string;
}

/** Name of the broadcast channel between the game's windows. */
const channelName = 'provider';
/** Milliseconds to wait for a response after the window has closed. */
const closeGracePeriod = 1000;

/**
 * Opens the provider's sign-in page in a new window. The provider then redirects that window to the game's URL, where
 * `returnProviderResponse` passes the result on to this one. Must be called directly in the handler of the player's
 * tap, or browsers block the window.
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

/**
 * Called in the window that the provider has redirected: passes the result on and closes the window. Returns false in
 * any other window.
 */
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
  // Only the nonce's hash is sent, so the returned token is useless to others.
  const digest = bytesToHex(sha256(utf8ToBytes(nonce)));
  const wishes = { response_type: 'code id_token', response_mode: 'fragment', nonce: digest };
  return `https://appleid.apple.com/auth/authorize?${new URLSearchParams({ ...common, ...wishes })}`;
}

/** Returns undefined if the response belongs to another request. */
function answerTo(state: string, answer: string): URLSearchParams | undefined {
  const said = new URLSearchParams(answer);
  return said.get('state') === state ? said : undefined;
}

/** Returns undefined if the player has cancelled. */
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
