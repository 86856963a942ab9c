import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';
import { gzipSync } from 'node:zlib';
import { optimize } from 'svgo';
import { iconSets, readIconSet } from '../drawings/icons.ts';
import { paintSmallPictures } from './paintSmallPictures.ts';

const root = fileURLToPath(new URL('../../', import.meta.url));
export const output = join(root, 'assets/images/generated');
/** Bytes of all pictures together, compressed: the most that a player downloads. */
const budget = 3 * 1024 * 1024;
const record = join(output, '.made.json');

/** Changes with everything that pictures are made from: recipes, drawings and the versions of the icon sets. */
function fingerprint(): string {
  const hash = createHash('sha256');
  const read = (path: string) => hash.update(relative(root, path)).update(readFileSync(path));
  const walk = (folder: string) => {
    for (const entry of readdirSync(folder, { withFileTypes: true }).sort((a, b) =>
      a.name < b.name ? -1 : 1,
    )) {
      const path = join(folder, entry.name);
      if (path === output) continue;
      if (entry.isDirectory()) walk(path);
      else if (/\.(ts|svg)$/.test(entry.name) && !entry.name.endsWith('.test.ts')) read(path);
    }
  };
  for (const folder of ['tools/pictures', 'tools/drawings', 'assets/images', 'assets/drawings/own'])
    walk(join(root, folder));
  for (const source of [
    'src/ui/pictures/pictureNames.ts',
    'src/ui/pictures/pictureSets.ts',
    'src/ui/pictures/smallPictures.ts',
    'src/records/boosts.ts',
    'assets/drawings/words.txt',
    'assets/drawings/outlines.txt',
    'assets/data/sources/word_packs.json',
    'assets/data/sources/special_category_words.json',
    'assets/data/daily_themes.json',
  ]) {
    read(join(root, source));
  }
  for (const set of ['fluent-emoji', ...Object.keys(iconSets)]) hash.update(readIconSet(set, 'package.json'));
  for (const name of ['@fontsource/lilita-one', 'sharp', 'svgo'])
    read(join(root, 'node_modules', name, 'package.json'));
  return hash.digest('hex').slice(0, 10);
}

interface Made {
  version: string;
  /** Hash of each picture's drawing before it was compressed, by the picture's name. */
  drawings: Record<string, string>;
}

/** Returns the version and hashes of the last run. */
export function lastMade(): Made {
  try {
    return JSON.parse(readFileSync(record, 'utf8')) as Made;
  } catch {
    return { version: 'none', drawings: {} };
  }
}

/** Draws every picture whose recipe has changed. Returns the version of the whole set. */
export async function composePictures(log: (text: string) => void = () => {}): Promise<string> {
  const version = fingerprint();
  const last = lastMade();
  if (last.version === version) return version;

  const start = performance.now();
  const { recipes } = await import('./recipes/recipes.ts');
  const { references } = await import('./recipes/references.ts');
  const { draw } = await import('./kit/svg.ts');
  const all = [...recipes, ...references()];
  const drawings: Record<string, string> = {};
  // A run that is cut short must not leave a record of pictures that it has replaced.
  rmSync(record, { force: true });
  let changed = 0;
  for (const [name, recipe] of all) {
    const drawing = draw(recipe);
    const mark = createHash('sha256').update(drawing).digest('hex').slice(0, 16);
    const path = join(output, `${name}.svg`);
    drawings[name] = mark;
    if (last.drawings[name] === mark && existsSync(path)) continue;
    mkdirSync(dirname(path), { recursive: true });
    // Pages to trace are small already.
    writeFileSync(path, name.startsWith('inspiration/words/') ? drawing : small(drawing));
    changed++;
  }
  for (const name of Object.keys(last.drawings)) {
    if (!(name in drawings)) rmSync(join(output, `${name}.svg`), { force: true });
  }
  const weight = all.reduce(
    (sum, [name]) => sum + gzipSync(readFileSync(join(output, `${name}.svg`))).length,
    await paintSmallPictures(output),
  );
  if (weight > budget)
    throw new Error(`The pictures weigh ${weight} bytes compressed; ${budget} are allowed`);
  writeFileSync(record, JSON.stringify({ version, drawings } satisfies Made));
  const seconds = ((performance.now() - start) / 1000).toFixed(1);
  log(
    `${changed} of ${all.length} pictures drawn in ${seconds} s, together ${Math.round(weight / 1024)} KB compressed`,
  );
  return version;
}

function small(drawing: string): string {
  return optimize(drawing, {
    floatPrecision: 2,
    plugins: [
      {
        name: 'preset-default',
        params: {
          overrides: {
            // Frames of a sequence may be empty, and shapes share their outlines by <use>.
            mergePaths: false,
            convertShapeToPath: false,
            // These take a third of the time and change nothing: our pictures have no styles.
            inlineStyles: false,
            minifyStyles: false,
            removeHiddenElems: false,
            removeUnknownsAndDefaults: false,
          },
        },
      },
    ],
  }).data;
}
