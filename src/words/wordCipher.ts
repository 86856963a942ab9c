/** Key and initialization vector of the word files, from the build's settings. */
export interface WordCipherSettings {
  readonly key: string;
  readonly vector: string;
}

const block = 16;

/** AES in counter mode, where encrypting and decrypting are the same operation. */
async function applyCipher(
  bytes: Uint8Array<ArrayBuffer> | Promise<Uint8Array<ArrayBuffer>>,
  settings: WordCipherSettings,
): Promise<Uint8Array> {
  const encoder = new TextEncoder();
  const key = encoder.encode(settings.key);
  const vector = encoder.encode(settings.vector);
  // Browsers offer no encryption to pages without HTTPS, such as a phone in the home network.
  const subtle = crypto.subtle as SubtleCrypto | undefined;
  if (!subtle) {
    const { ctr } = await import('@noble/ciphers/aes.js');
    return ctr(key, vector).encrypt(await bytes);
  }
  // Imports the key while the bytes are still loading.
  const [imported, data] = await Promise.all([
    subtle.importKey('raw', key, 'AES-CTR', false, ['encrypt']),
    bytes,
  ]);
  return new Uint8Array(
    await subtle.encrypt({ name: 'AES-CTR', counter: vector, length: 128 }, imported, data),
  );
}

/** Pads the text to whole blocks, encrypts it and returns it as Base64. */
export async function encryptText(text: string, settings: WordCipherSettings): Promise<string> {
  const bytes = new TextEncoder().encode(text);
  const padding = block - (bytes.length % block);
  const padded = new Uint8Array(bytes.length + padding).fill(padding);
  padded.set(bytes);
  let binary = '';
  for (const byte of await applyCipher(padded, settings)) binary += String.fromCharCode(byte);
  return btoa(binary);
}

/** Newer browsers decode Base64 themselves, which is much faster on slow phones. */
const decoder = Uint8Array as { fromBase64?: (text: string) => Uint8Array<ArrayBuffer> };

function bytesOfBase64(text: string): Uint8Array<ArrayBuffer> {
  if (decoder.fromBase64) return decoder.fromBase64(text);
  const binary = atob(text);
  const bytes = new Uint8Array(binary.length);
  for (let index = 0; index < binary.length; index += 1) bytes[index] = binary.charCodeAt(index);
  return bytes;
}

/** Fails if the text was encrypted with other settings. */
export async function decryptText(
  enciphered: string | Promise<string>,
  settings: WordCipherSettings,
): Promise<string> {
  const bytes = Promise.resolve(enciphered).then(bytesOfBase64);
  const plain = await applyCipher(bytes, settings);
  const padding = plain.at(-1) ?? 0;
  const isWhole = plain.length % block === 0 && padding >= 1 && padding <= block;
  if (!isWhole || plain.subarray(-padding).some((byte) => byte !== padding)) {
    throw new Error('The text was not enciphered with these settings');
  }
  return new TextDecoder('utf-8', { fatal: true }).decode(plain.subarray(0, -padding));
}
