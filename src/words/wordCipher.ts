/** Key and vector of the word files, as the build's settings give them. */
export interface WordCipherSettings {
  readonly key: string;
  readonly vector: string;
}

const block = 16;

/** AES in counter mode, where enciphering and deciphering are one and the same. */
async function applyCipher(
  bytes: Uint8Array<ArrayBuffer> | Promise<Uint8Array<ArrayBuffer>>,
  settings: WordCipherSettings,
  subtle: SubtleCrypto | undefined,
): Promise<Uint8Array> {
  const encoder = new TextEncoder();
  const key = encoder.encode(settings.key);
  const vector = encoder.encode(settings.vector);
  if (!subtle) {
    // Browsers keep their own cipher from pages without a secure connection, such as a phone in the home network.
    const { ctr } = await import('@noble/ciphers/aes.js');
    return ctr(key, vector).encrypt(await bytes);
  }
  // Slow phones have the key ready by the time the bytes are there.
  const [imported, data] = await Promise.all([
    subtle.importKey('raw', key, 'AES-CTR', false, ['encrypt']),
    bytes,
  ]);
  return new Uint8Array(
    await subtle.encrypt({ name: 'AES-CTR', counter: vector, length: 128 }, imported, data),
  );
}

/** Pads the text to whole blocks, enciphers it and writes it as Base64. */
export async function encryptText(
  text: string,
  settings: WordCipherSettings,
  subtle: SubtleCrypto | undefined = crypto.subtle,
): Promise<string> {
  const bytes = new TextEncoder().encode(text);
  const padding = block - (bytes.length % block);
  const padded = new Uint8Array(bytes.length + padding).fill(padding);
  padded.set(bytes);
  let binary = '';
  for (const byte of await applyCipher(padded, settings, subtle)) binary += String.fromCharCode(byte);
  return btoa(binary);
}

/** Newer browsers decode by themselves, which saves a slow phone much of the time. */
const decoder = Uint8Array as { fromBase64?: (text: string) => Uint8Array<ArrayBuffer> };

function bytesOfBase64(text: string): Uint8Array<ArrayBuffer> {
  if (decoder.fromBase64) return decoder.fromBase64(text);
  const binary = atob(text);
  const bytes = new Uint8Array(binary.length);
  for (let index = 0; index < binary.length; index += 1) bytes[index] = binary.charCodeAt(index);
  return bytes;
}

/** Fails when the text was not made with these settings. */
export async function decryptText(
  enciphered: string | Promise<string>,
  settings: WordCipherSettings,
  subtle: SubtleCrypto | undefined = crypto.subtle,
): Promise<string> {
  const bytes = Promise.resolve(enciphered).then(bytesOfBase64);
  const plain = await applyCipher(bytes, settings, subtle);
  const padding = plain.at(-1) ?? 0;
  const isWhole = plain.length % block === 0 && padding >= 1 && padding <= block;
  if (!isWhole || plain.subarray(-padding).some((byte) => byte !== padding)) {
    throw new Error('The text was not enciphered with these settings');
  }
  return new TextDecoder('utf-8', { fatal: true }).decode(plain.subarray(0, -padding));
}
