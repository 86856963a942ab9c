/** Reduces the game's font to the letters that the interface uses: `npm run fonts`. */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import subsetFont from 'subset-font';

const root = new URL('../../', import.meta.url);
const whole = '@fontsource-variable/nunito/files/nunito-latin-wght-normal.woff2';
const output = new URL('assets/fonts/generated/', root);

/** Returns the letters of the `unicode-range` that the style sheet gives this font file. */
function letters(): string {
  const styles = readFileSync(new URL('src/ui/global.css', root), 'utf8');
  const range = /generated\/interface\.woff2[^}]*unicode-range:([^;]+);/.exec(styles)?.[1];
  if (!range) throw new Error('No style asks for the letters of the interface');
  return [...range.matchAll(/U\+(\w+)(?:-(\w+))?/g)]
    .flatMap(([, from = '', to = from]) => {
      const first = Number.parseInt(from, 16);
      return Array.from({ length: Number.parseInt(to, 16) - first + 1 }, (_, at) => first + at);
    })
    .map((code) => String.fromCodePoint(code))
    .join('');
}

const font = readFileSync(createRequire(import.meta.url).resolve(whole));
// Other features, such as fractions and small capitals, would add letters to the file.
const options = { targetFormat: 'woff2', keepFeatures: ['kern', 'tnum'] } as const;
const cut = await subsetFont(font, letters(), options);
mkdirSync(output, { recursive: true });
writeFileSync(new URL('interface.woff2', output), cut);
