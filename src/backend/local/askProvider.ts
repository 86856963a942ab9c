import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import type { ProviderCredential } from '../Backend';
import { randomId } from '../shared/protocol';

/**
 * Shows a stand-in for a provider's sign-in page over the game and waits for its result. The page gets only the hash
 * of a nonce, so the token that it returns is useless to others.
 */
export async function askProvider(
  url: string,
  provider: ProviderCredential['provider'],
): Promise<ProviderCredential | undefined> {
  const nonce = randomId(32);
  const address = `${url}/provider?${new URLSearchParams({ provider, nonce: bytesToHex(sha256(utf8ToBytes(nonce))) })}`;
  const dialog = document.createElement('dialog');
  dialog.setAttribute('aria-label', 'Sign in');
  dialog.style.cssText =
    'border:0;padding:0;margin:auto;width:var(--stage-width);height:100%;max-width:100%;max-height:100%;background:#fff';
  const page = document.createElement('iframe');
  page.src = address;
  page.title = 'Sign in';
  page.style.cssText = 'border:0;width:100%;height:100%;display:block';
  dialog.append(page);
  document.body.append(dialog);
  dialog.showModal();
  try {
    const token = await new Promise<string>((resolve) => {
      const answered = ({ source, origin, data }: MessageEvent) => {
        if (source !== page.contentWindow || origin !== new URL(url).origin) return;
        removeEventListener('message', answered);
        resolve(typeof data?.token === 'string' ? data.token : '');
      };
      addEventListener('message', answered);
      dialog.addEventListener('close', () => {
        removeEventListener('message', answered);
        resolve('');
      });
    });
    return token ? { provider, token, nonce } : undefined;
  } finally {
    dialog.remove();
  }
}
