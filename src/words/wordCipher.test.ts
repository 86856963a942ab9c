import { afterEach, expect, it, vi } from 'vitest';
import { decryptText, encryptText } from './wordCipher';

const settings = { key: '0123456789abcdef0123456789abcdef', vector: 'abcdefghijklmnop' };

afterEach(() => vi.unstubAllGlobals());

it.each(['', 'sixteen letters!', '{"word":"JALAPEÑO"}'])(
  'gives "%s" back, in every browser',
  async (text) => {
    const enciphered = await encryptText(text, settings);
    expect(await decryptText(enciphered, settings)).toBe(text);
    await expect(decryptText(enciphered, { ...settings, key: 'another-key-of16' })).rejects.toThrow();
    // As on a page without HTTPS.
    vi.stubGlobal('crypto', {});
    expect(await encryptText(text, settings)).toBe(enciphered);
    expect(await decryptText(enciphered, settings)).toBe(text);
  },
);
