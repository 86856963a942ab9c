import { CommandRecorder } from '../../src/drawing/CommandRecorder.ts';
import { type Random, seededRandom } from '../../src/random.ts';
import type { Argb, BoardPoint } from '../../src/records/DrawingCommand.ts';
import { type GameDrawing, newGameDrawing } from '../../src/records/DrawingData.ts';
import { newWord } from '../../src/records/Word.ts';
import { distance, type Line } from './linePicture.ts';

/** Size of the board for the library's drawings, with the proportions of the game's board. */
export const canvasSize = { width: 360, height: 374 };
/** Length of the picture's longer side on the board. */
const pictureSide = 285;
const penSize = 8;

/** Board units a second: fast along straight lines, slow around corners. */
const straightSpeed = 400;
const cornerSpeed = 85;
/** Milliseconds between two positions that a touch screen reports. */
const frame = 16;
const dotRadius = 4.5;
/** Closed shapes with a shorter diagonal are filled. */
const spotSize = 4 * penSize;

/** Returns the colour of a stroke by its index. Further strokes keep the last colour. */
export type ColorPlan = (stroke: number) => Argb;

/** Draws a line picture as a player would with a finger. The same seed gives the same drawing. */
export function drawByHand(lines: readonly Line[], colorOf: ColorPlan, seed: number): GameDrawing {
  const random = seededRandom(seed);
  let time = 0;
  const recorder = new CommandRecorder(newGameDrawing('', '', '', newWord()), () => time);
  recorder.setDrawingCanvasSize(canvasSize);
  recorder.record({ type: 'setPenSize', size: penSize });
  let color: Argb | undefined;
  let last: BoardPoint | undefined;
  for (const [index, line] of inOrder(onBoard(lines, random)).entries()) {
    if (color !== colorOf(index)) {
      color = colorOf(index);
      recorder.record({ type: 'setPenColor', color });
      time += 250;
    }
    if (last) time += 220 + 1.6 * distance(last, line[0]!) + 180 * random();
    let pen: BoardPoint | undefined;
    for (const point of strokePoints(line, random)) {
      if (pen) {
        time += frame;
        recorder.recordMove({ x: point.x - pen.x, y: point.y - pen.y });
      } else {
        recorder.recordPenDown(point);
      }
      pen = point;
    }
    time += frame;
    recorder.record({ type: 'penUp' });
    last = pen;
  }
  recorder.stampDrawingEnd();
  return recorder.drawing;
}

/** Scales the picture to the board, slightly off-centre and slightly turned. */
function onBoard(lines: readonly Line[], random: Random): Line[] {
  const box = boxOf(lines.flat());
  const scale = pictureSide / Math.max(box.width, box.height);
  const turn = (random() - 0.5) * 0.05;
  const left = canvasSize.width / 2 + (random() - 0.5) * 12;
  const top = canvasSize.height / 2 + (random() - 0.5) * 12;
  const [cos, sin] = [Math.cos(turn) * scale, Math.sin(turn) * scale];
  return lines.map((line) =>
    line.map(({ x, y }) => {
      const [dx, dy] = [x - box.left - box.width / 2, y - box.top - box.height / 2];
      return { x: left + dx * cos - dy * sin, y: top + dx * sin + dy * cos };
    }),
  );
}

/** Sorts the lines: large shapes first, then each next nearest detail. Each line starts at its upper left end. */
function inOrder(lines: readonly Line[]): Line[] {
  const size = (line: Line) => {
    const { width, height } = boxOf(line);
    return Math.hypot(width, height);
  };
  const large = lines.filter((line) => size(line) > 0.45 * pictureSide).sort((a, b) => size(b) - size(a));
  const small = new Set(lines.filter((line) => !large.includes(line)));
  const ordered = large.map(fromUpperLeft);
  while (small.size > 0) {
    const pen = ordered[ordered.length - 1]?.at(-1) ?? { x: 0, y: 0 };
    const way = (line: Line) => distance(pen, fromUpperLeft(line)[0]!);
    const next = [...small].reduce((best, line) => (way(line) < way(best) ? line : best));
    small.delete(next);
    ordered.push(fromUpperLeft(next));
  }
  return ordered;
}

function fromUpperLeft(line: Line): Line {
  const first = line[0]!;
  const end = line.at(-1)!;
  const rank = ({ x, y }: BoardPoint) => x + 1.5 * y;
  if (!isClosed(line)) return rank(first) <= rank(end) ? line : line.toReversed();
  const top = line.reduce((best, { y }, index) => (y < line[best]!.y ? index : best), 0);
  return [...line.slice(top), ...line.slice(1, top + 1)];
}

const isClosed = (line: Line) => line.length > 3 && distance(line[0]!, line.at(-1)!) < 1;

/** Returns the finger's position in each frame. */
function strokePoints(line: Line, random: Random): BoardPoint[] {
  const { width, height } = boxOf(line);
  if (Math.hypot(width, height) < 3) return dot(line[0]!, random);
  // A closed shape ends a little past its start.
  const way = isClosed(line) ? [...line, ...line.slice(1, Math.ceil(line.length * 0.015))] : line;
  const shaken = shake(way, random);
  const points = [shaken[0]!];
  const unit = lengthOf(shaken) / (shaken.length - 1);
  let at = 0;
  let speed = cornerSpeed;
  while (at < shaken.length - 1) {
    const ahead = Math.min(speedAt(shaken, at, unit), cornerSpeed + (shaken.length - 1 - at) * unit * 6);
    speed += Math.max(-90, Math.min(45, ahead - speed));
    at += Math.max(1, (speed * frame) / 1000 / unit);
    points.push(shaken[Math.min(shaken.length - 1, Math.round(at))]!);
  }
  // Like a dog's nose, in which the pen would leave only a white speck.
  const isSpot = isClosed(line) && Math.hypot(width, height) < spotSize;
  return isSpot ? [...points, middleOf(line)] : points;
}

/** Returns the finger's speed, which is lower where the line turns sharply. */
function speedAt(line: Line, at: number, unit: number): number {
  const reach = Math.max(1, Math.round(9 / unit));
  const here = line[Math.round(at)]!;
  const before = line[Math.max(0, Math.round(at) - reach)]!;
  const after = line[Math.min(line.length - 1, Math.round(at) + reach)]!;
  const straight = distance(before, after) / (distance(before, here) + distance(here, after) || 1);
  return cornerSpeed + (straightSpeed - cornerSpeed) * Math.max(0, 1 - (1 - straight) * 9);
}

/** Adds two slow waves to the line; short lines shake less. */
function shake(line: Line, random: Random): Line {
  const length = lengthOf(line);
  const strength = Math.min(1, length / 70);
  const waves = [90, 37].map((wave, index) => ({
    turn: (2 * Math.PI) / (wave * (0.8 + 0.5 * random())),
    start: 2 * Math.PI * random(),
    height: strength / (2 * index + 1),
  }));
  const shift = { x: (random() - 0.5) * strength * 1.6, y: (random() - 0.5) * strength * 1.6 };
  return line.map(({ x, y }, index) => {
    const way = (length * index) / (line.length - 1);
    const [dx, dy] = waves.map((wave) => wave.height * Math.sin(wave.start + wave.turn * way));
    return { x: x + shift.x + dx!, y: y + shift.y + dy! };
  });
}

/** Draws from the middle once around and back, which fills a round spot. */
function dot({ x, y }: BoardPoint, random: Random): BoardPoint[] {
  const start = 2 * Math.PI * random();
  const steps = 11;
  return Array.from({ length: steps + 1 }, (_, step) => {
    const angle = start + step * 0.75;
    const way = step === 0 || step === steps ? 0 : dotRadius;
    return { x: x + way * Math.cos(angle), y: y + way * Math.sin(angle) };
  });
}

function middleOf(line: Line): BoardPoint {
  const sum = line.reduce((sum, { x, y }) => ({ x: sum.x + x, y: sum.y + y }));
  return { x: sum.x / line.length, y: sum.y / line.length };
}

function lengthOf(line: Line): number {
  return line.reduce((sum, point, index) => sum + distance(point, line[Math.max(0, index - 1)]!), 0);
}

function boxOf(points: Line) {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
  for (const { x, y } of points) {
    left = Math.min(left, x);
    top = Math.min(top, y);
    right = Math.max(right, x);
    bottom = Math.max(bottom, y);
  }
  return { left, top, width: right - left, height: bottom - top };
}
