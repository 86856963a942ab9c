/** Encrypts the word files that ship with the game: `npm run data`. */
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { loadEnv } from 'vite';
import { encryptText } from '../../src/words/wordCipher.ts';

const data = new URL('../../assets/data/', import.meta.url);
const { VITE_WORD_DATA_KEY: key = '', VITE_WORD_DATA_VECTOR: vector = '' } = loadEnv(
  'production',
  fileURLToPath(new URL('../..', import.meta.url)),
);

mkdirSync(new URL('generated/', data), { recursive: true });
for (const file of readdirSync(new URL('sources/', data))) {
  const source: unknown = JSON.parse(readFileSync(new URL(`sources/${file}`, data), 'utf8'));
  const enciphered = await encryptText(JSON.stringify(source), { key, vector });
  writeFileSync(new URL(`generated/${file.replace('.json', '.data')}`, data), enciphered);
}
