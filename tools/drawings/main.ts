/** Draws the drawing library, unless it is there already: `npm run drawings`. */
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { canvasSize } from './drawByHand.ts';
import { drawLibrary } from './drawLibrary.ts';

const root = fileURLToPath(new URL('../../', import.meta.url));
const output = `${root}assets/data/generated/drawings.json`;
const sources = [
  'assets/drawings/words.txt',
  'assets/data/sources/word_packs.json',
  'assets/data/sources/special_category_words.json',
  ...['lucide', 'lucide-lab', 'tabler'].map((set) => `node_modules/@iconify-json/${set}/package.json`),
  ...readdirSync(`${root}tools/drawings`).map((file) => `tools/drawings/${file}`),
  'src/drawing/CommandRecorder.ts',
  'src/records/drawingStream.ts',
];
const read = (path: string) => readFileSync(`${root}${path}`, 'utf8');

const hash = createHash('sha256');
for (const source of sources) hash.update(read(source));
const madeFrom = hash.digest('hex').slice(0, 12);
if (!existsSync(output) || JSON.parse(readFileSync(output, 'utf8')).madeFrom !== madeFrom) {
  const library = { madeFrom, canvasSize, drawings: drawLibrary() };
  mkdirSync(`${root}assets/data/generated`, { recursive: true });
  // Complete or not at all, should two builds run at a time.
  writeFileSync(`${output}.${process.pid}`, JSON.stringify(library));
  renameSync(`${output}.${process.pid}`, output);
  console.log(`Drew ${Object.keys(library.drawings).length} words`);
}
