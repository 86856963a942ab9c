/**
 * Creates the drawing library and from it the practice game's drawings, unless both are up to date: `npm run
 * drawings`.
 */
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { basename, dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import { openDrawingLibrary } from '../../src/data/drawings/DrawingLibrary.ts';
import { canvasSize } from './drawByHand.ts';
import { drawLibrary } from './drawLibrary.ts';
import { practiceDrawing } from './practiceDrawing.ts';

const root = fileURLToPath(new URL('../../', import.meta.url));
const data = `${root}assets/data/`;
const output = `${data}generated/drawings.json`;
const sources = [
  'assets/drawings/words.txt',
  'assets/data/ftue_config.json',
  'assets/data/sources/word_packs.json',
  'assets/data/sources/special_category_words.json',
  'assets/data/daily_themes.json',
  ...['lucide', 'lucide-lab', 'tabler'].map((set) => `node_modules/@iconify-json/${set}/package.json`),
  ...['tools/drawings', 'assets/drawings/own'].flatMap((folder) =>
    readdirSync(`${root}${folder}`).map((file) => `${folder}/${file}`),
  ),
  'src/drawing/CommandRecorder.ts',
  'src/records/drawingStream.ts',
];

const hash = createHash('sha256');
for (const source of sources) hash.update(readFileSync(`${root}${source}`));
const madeFrom = hash.digest('hex').slice(0, 12);
if (!existsSync(output) || JSON.parse(readFileSync(output, 'utf8')).madeFrom !== madeFrom) make();

function make(): void {
  const packed = { madeFrom, canvasSize, drawings: drawLibrary() };
  const library = openDrawingLibrary(packed);
  const practice = JSON.parse(readFileSync(`${data}ftue_config.json`, 'utf8')) as Record<string, string[]>;
  for (const file of Object.values(practice).flat()) {
    write(`${data}${file}`, practiceDrawing(library, basename(file, '.json').toUpperCase()));
  }
  write(output, packed);
}

/** Writes to a temporary file first, so that two builds at a time never see half a file. */
function write(file: string, content: object): void {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(`${file}.${process.pid}`, JSON.stringify(content));
  renameSync(`${file}.${process.pid}`, file);
}
