import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import type { PackedDrawings } from '../../src/data/drawings/DrawingLibrary.ts';
import type { Argb } from '../../src/records/DrawingCommand.ts';
import { encodeDrawingCommands } from '../../src/records/drawingStream.ts';
import { drawByHand } from './drawByHand.ts';
import { readLinePicture } from './linePicture.ts';

interface IconSet {
  readonly icons: Readonly<Record<string, { readonly body: string }>>;
  readonly aliases?: Readonly<Record<string, { readonly parent: string }>>;
}
interface PricedWord {
  readonly word: string;
  readonly colors: readonly Argb[];
}

const read = (path: string) => readFileSync(new URL(`../../${path}`, import.meta.url), 'utf8');

/** A plan names the word's colours by number and these by letter. */
const plainColors: Readonly<Record<string, Argb>> = { k: 0xff000000, y: 0xffffc700, g: 0xff98a2b8 };

/** Draws every word of the list. */
export function drawLibrary(): PackedDrawings['drawings'] {
  const colors = wordColors();
  const sets = new Map<string, IconSet>();
  const drawings: Record<string, PackedDrawings['drawings'][string]> = {};
  for (const line of read('assets/drawings/words.txt').split('\n')) {
    if (!line || line.startsWith('#')) continue;
    const [word = '', picture = '', plan] = line.split(' ');
    const [setName = '', name = ''] = picture.split('/');
    const set = sets.get(setName) ?? JSON.parse(read(`node_modules/@iconify-json/${setName}/icons.json`));
    sets.set(setName, set);
    const body = set.icons[name]?.body ?? set.icons[set.aliases?.[name]?.parent]?.body;
    const wordsOwn = colors.get(word);
    if (!body) throw new Error(`There is no line picture ${picture}`);
    if (!wordsOwn) throw new Error(`${word} is no word of the game`);
    if (drawings[word]) throw new Error(`${word} is there twice`);
    const seed = createHash('sha256').update(word).digest().readInt32LE();
    const { commands, meta } = drawByHand(readLinePicture(body), colorPlan(wordsOwn, plan), seed);
    const used = commands.flatMap((command) => (command.type === 'setPenColor' ? [command.color] : []));
    drawings[word] = {
      colors: [...new Set(used)],
      time: meta.drawingTime!,
      commands: encodeDrawingCommands(commands),
    };
  }
  return drawings;
}

function wordColors(): Map<string, readonly Argb[]> {
  const { packs } = JSON.parse(read('assets/data/sources/word_packs.json')) as { packs: PricedWord[][] };
  const categories = JSON.parse(read('assets/data/sources/special_category_words.json')) as {
    word_list: Record<string, { words: PricedWord[] }>;
  }[];
  const special = categories.flatMap((category) =>
    Object.values(category.word_list).flatMap(({ words }) => words),
  );
  return new Map([...special, ...packs.flat()].map(({ word, colors }) => [word, colors]));
}

/** Colours that white paper would swallow are left out. */
function colorPlan(colors: readonly Argb[], plan?: string): (stroke: number) => Argb {
  const strokes = plan
    ? [...plan].map((color) => plainColors[color] ?? colors[Number(color)])
    : colors.filter(isVisible);
  return (stroke) => strokes[Math.min(stroke, strokes.length - 1)] ?? plainColors.g!;
}

function isVisible(color: Argb): boolean {
  const [red, green, blue] = [(color >>> 16) & 255, (color >>> 8) & 255, color & 255];
  return 0.3 * red + 0.59 * green + 0.11 * blue < 209.5;
}
