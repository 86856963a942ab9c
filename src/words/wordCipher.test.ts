import { expect, it } from 'vitest';
import { decipherText, encipherText } from './wordCipher';

const settings = { key: '0123456789abcdef0123456789abcdef', vector: 'abcdefghijklmnop' };

it.each(['', 'sixteen letters!', '{"word":"JALAPEÑO"}'])(
  'gives "%s" back, in every browser',
  async (text) => {
    const enciphered = await encipherText(text, settings);
    expect(await encipherText(text, settings, undefined)).toBe(enciphered);
    expect(await decipherText(enciphered, settings)).toBe(text);
    await expect(decipherText(enciphered, { ...settings, key: 'another-key-of16' })).rejects.toThrow();
  },
);
