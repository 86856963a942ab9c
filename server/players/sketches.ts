import type { DrawingLibrary, LibraryDrawing } from '../../src/data/drawings/DrawingLibrary';
import { CommandRecorder } from '../../src/drawing/CommandRecorder';
import type { Argb, BoardPoint } from '../../src/records/DrawingCommand';
import { newGameDrawing } from '../../src/records/DrawingData';
import { newWord } from '../../src/records/Word';

/** Simple pictures, drawn with straight lines and arcs on a board of 360 x 360. */
interface Stroke {
  readonly color: Argb;
  readonly points: readonly BoardPoint[];
}

const side = 360;
const penSize = 8;
/** A hand's way between two recorded points, and the time that it takes. */
const stepLength = 7;
const stepTime = 16;
const pause = 320;

const black = 0xff000000;
const red = 0xffff4f55;
const orange = 0xffff9b43;
const yellow = 0xffffc700;
const green = 0xff3fb91b;
const blue = 0xff3484ff;
const brown = 0xff9b5b34;

const line = (color: Argb, ...corners: readonly (readonly [x: number, y: number])[]): Stroke => ({
  color,
  points: corners.map(([x, y]) => ({ x, y })),
});

/** An arc around a middle, in turns: 0 is to the right, 0.25 below. */
function arc(color: Argb, x: number, y: number, rx: number, ry = rx, from = 0, to = 1): Stroke {
  const steps = Math.ceil(Math.abs(to - from) * 40);
  const points = Array.from({ length: steps + 1 }, (_, step) => {
    const angle = 2 * Math.PI * (from + ((to - from) * step) / steps);
    return { x: x + rx * Math.cos(angle), y: y + ry * Math.sin(angle) };
  });
  return { color, points };
}

const rays = Array.from({ length: 10 }, (_, ray) => {
  const angle = (2 * Math.PI * ray) / 10;
  const at = (distance: number) =>
    [180 + distance * Math.cos(angle), 180 + distance * Math.sin(angle)] as const;
  return line(orange, at(88), at(132));
});

const star = Array.from({ length: 11 }, (_, corner) => {
  const angle = -Math.PI / 2 + (Math.PI * corner) / 5;
  const distance = corner % 2 ? 60 : 140;
  return [180 + distance * Math.cos(angle), 190 + distance * Math.sin(angle)] as const;
});

const pictures: Readonly<Record<string, readonly Stroke[]>> = {
  SUN: [
    arc(yellow, 180, 180, 66),
    ...rays,
    arc(black, 158, 168, 4),
    arc(black, 202, 168, 4),
    arc(black, 180, 182, 28, 24, 0.05, 0.45),
  ],
  STAR: [line(yellow, ...star)],
  HOUSE: [
    line(brown, [90, 170], [90, 300], [270, 300], [270, 170]),
    line(red, [70, 180], [180, 70], [290, 180], [70, 180]),
    line(black, [160, 300], [160, 230], [200, 230], [200, 300]),
    line(blue, [212, 200], [250, 200], [250, 238], [212, 238], [212, 200]),
    line(brown, [235, 124], [235, 80], [258, 80], [258, 147]),
  ],
  TREE: [
    line(brown, [165, 310], [168, 215]),
    line(brown, [198, 310], [194, 215]),
    arc(green, 180, 105, 56, 50, 0.45, 1.05),
    arc(green, 128, 160, 50, 46, 0.25, 0.8),
    arc(green, 232, 160, 50, 46, 0.7, 1.25),
    line(green, [128, 206], [232, 206]),
  ],
  FISH: [
    arc(orange, 165, 180, 95, 58),
    line(orange, [255, 165], [320, 120], [320, 240], [255, 195]),
    arc(black, 115, 165, 6),
    arc(orange, 120, 180, 34, 44, -0.2, 0.2),
    arc(blue, 60, 110, 9),
    arc(blue, 42, 80, 6),
  ],
  CAT: [
    arc(black, 180, 195, 88, 78),
    line(black, [105, 155], [95, 70], [158, 120]),
    line(black, [202, 120], [265, 70], [255, 155]),
    arc(green, 148, 180, 9),
    arc(green, 212, 180, 9),
    line(red, [172, 208], [188, 208], [180, 218], [172, 208]),
    arc(black, 165, 222, 15, 12, 0, 0.45),
    arc(black, 195, 222, 15, 12, 0.5, 0.05),
    line(black, [120, 212], [50, 200]),
    line(black, [120, 224], [50, 232]),
    line(black, [240, 212], [310, 200]),
    line(black, [240, 224], [310, 232]),
  ],
  APPLE: [
    arc(red, 145, 195, 62, 84, 0.87, 0.3),
    arc(red, 215, 195, 62, 84, 0.63, 1.2),
    line(brown, [180, 140], [186, 85]),
    arc(green, 214, 92, 28, 13),
  ],
  BALLOON: [
    arc(red, 180, 130, 70, 84),
    line(red, [170, 214], [180, 206], [190, 214], [170, 214]),
    line(black, [180, 216], [172, 250], [188, 285], [178, 325]),
    arc(orange, 180, 130, 46, 58, 0.55, 0.7),
  ],
};

function draw(word: string, strokes: readonly Stroke[]): LibraryDrawing {
  let time = 0;
  const recorder = new CommandRecorder(newGameDrawing('', '', '', newWord()), () => time);
  recorder.record({ type: 'setPenSize', size: penSize });
  let color: Argb | undefined;
  for (const stroke of strokes) {
    if (stroke.color !== color) recorder.record({ type: 'setPenColor', color: stroke.color });
    color = stroke.color;
    time += pause;
    const [first, ...others] = stroke.points;
    if (!first) continue;
    recorder.recordPenDown(first);
    let pen = first;
    for (const target of others) {
      const steps = Math.ceil(Math.hypot(target.x - pen.x, target.y - pen.y) / stepLength);
      const delta = { x: (target.x - pen.x) / steps, y: (target.y - pen.y) / steps };
      for (let step = 0; step < steps; step++) {
        time += stepTime;
        recorder.recordMove(delta);
      }
      pen = target;
    }
    time += stepTime;
    recorder.record({ type: 'penUp' });
  }
  return {
    word,
    colors: [...new Set(strokes.map((stroke) => stroke.color))],
    canvasSize: { width: side, height: side },
    commands: recorder.drawing.commands,
    drawingTime: recorder.totalTime,
  };
}

export const sketches: DrawingLibrary = {
  words: () => Object.keys(pictures),
  drawing: (word) => pictures[word] && draw(word, pictures[word]),
};
