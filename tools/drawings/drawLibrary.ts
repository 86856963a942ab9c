import { createHash } from 'node:crypto';
import type { PackedDrawings } from '../../src/data/drawings/DrawingLibrary.ts';
import type { Argb } from '../../src/records/DrawingCommand.ts';
import { encodeDrawingCommands } from '../../src/records/drawingStream.ts';
import { drawByHand } from './drawByHand.ts';
import { readLinePicture } from './linePicture.ts';
import { wordPictures } from './wordPictures.ts';

/** Colours that a plan names by letter. Digits stand for the word's own colours. */
const plainColors: Readonly<Record<string, Argb>> = { k: 0xff000000, y: 0xffffc700, g: 0xff98a2b8 };

export function drawLibrary(): PackedDrawings['drawings'] {
  const drawings: Record<string, PackedDrawings['drawings'][string]> = {};
  for (const { word, picture, colors, plan } of wordPictures()) {
    const seed = createHash('sha256').update(word).digest().readInt32LE();
    const { commands, meta } = drawByHand(readLinePicture(picture.body), colorPlan(colors, plan), seed);
    const used = commands.flatMap((command) => (command.type === 'setPenColor' ? [command.color] : []));
    drawings[word] = {
      colors: [...new Set(used)],
      time: meta.drawingTime!,
      commands: encodeDrawingCommands(commands),
    };
  }
  return drawings;
}

/** Without a plan, colours that can't be seen on white paper are left out. */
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
