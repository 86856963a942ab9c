import getStroke from 'perfect-freehand';
import { CommandRecorder } from '../src/drawing/CommandRecorder';
import { DrawingController } from '../src/drawing/DrawingController';
import { renderDrawingPng } from '../src/drawing/renderDrawingPng';
import { StrokeCanvas } from '../src/drawing/StrokeCanvas';
import { outlineOf } from '../src/drawing/strokeOutline';
import { newGameDrawing } from '../src/records/DrawingData';
import { newWord } from '../src/records/Word';
import { drawForAMinute } from './drawForAMinute';

const board = { width: 390, height: 405 };

function median(values: number[]): number {
  return percentile(values, 0.5);
}
function percentile(values: number[], share: number): number {
  return [...values].sort((a, b) => a - b)[Math.floor(values.length * share)] ?? 0;
}

/** Returns the time for outlining one long stroke, relative to that of the library. */
function outlineRatio(): number {
  const points = Array.from({ length: 500 }, (_, i) => ({
    x: 195 + Math.cos(i / 9) * (20 + i / 4),
    y: 200 + Math.sin(i / 11) * (20 + i / 4),
  }));
  const stroke = { points, color: 0xff000000, width: 8, penSize: 8, isEraser: false };
  const options = {
    size: 8,
    thinning: 0,
    smoothing: 0.5,
    streamline: 0.85,
    simulatePressure: false,
    last: true,
  };
  const time = (work: () => unknown) => {
    const start = performance.now();
    for (let i = 0; i < 200; i++) work();
    return performance.now() - start;
  };
  const ratios: number[] = [];
  for (let round = 0; round < 15; round++) {
    const theirs = time(() => getStroke(points, options));
    ratios.push(time(() => outlineOf(stroke)) / theirs);
  }
  return median(ratios.slice(5));
}

/**
 * Returns the milliseconds of script and painting for each move of a stroke, with this number of finished strokes
 * below.
 */
function moveTimes(finished: number): number[] {
  const element = document.createElement('canvas');
  document.body.replaceChildren(element);
  const canvas = new StrokeCanvas(element);
  canvas.resize(board, board, 2);
  const view = element.getContext('2d')!;
  const controller = new DrawingController(new CommandRecorder(newGameDrawing('', '', '', newWord())));
  const show = () => {
    const { strokes, currentStroke } = controller.mainLayer;
    canvas.show(strokes, currentStroke);
    // Reading a pixel waits until everything is painted.
    view.getImageData(0, 0, 1, 1);
  };
  for (let i = 0; i < finished; i++) {
    controller.penDown({ x: (i * 37) % 380, y: (i * 53) % 390 });
    for (let move = 0; move < 12; move++)
      controller.movePen({ x: Math.cos(i + move / 3) * 5, y: Math.sin(i + move / 3) * 5 });
    controller.penUp();
  }
  show();
  const times: number[] = [];
  for (let stroke = 0; stroke < 6; stroke++) {
    controller.penDown({ x: 60 + stroke * 40, y: 200 });
    for (let move = 0; move < 90; move++) {
      const start = performance.now();
      controller.movePen({ x: Math.cos(move / 8) * 6, y: Math.sin(move / 8 + stroke) * 6 });
      show();
      times.push(performance.now() - start);
    }
    controller.penUp();
    show();
  }
  return times.slice(90);
}

function penMoves() {
  moveTimes(20);
  const rounds = Array.from({ length: 10 }, () => ({ empty: moveTimes(0), full: moveTimes(400) }));
  const full = rounds.flatMap((round) => round.full);
  const empty = rounds.flatMap((round) => round.empty);
  // Compares sums, since a throttled browser doesn't run evenly, but stops now and then.
  const sum = (times: number[]) => times.reduce((total, time) => total + time, 0);
  return { slowest95: percentile(full, 0.95), ratio: sum(full) / sum(empty) };
}

/** Returns the milliseconds for each move in the last seconds of a stroke that takes a minute. */
function longStroke() {
  const element = document.createElement('canvas');
  document.body.replaceChildren(element);
  const canvas = new StrokeCanvas(element);
  canvas.resize(board, board, 2);
  const view = element.getContext('2d')!;
  const controller = new DrawingController(new CommandRecorder(newGameDrawing('', '', '', newWord())));
  const times: number[] = [];
  controller.penDown({ x: 195, y: 200 });
  let at = { x: 0, y: 0 };
  for (let move = 0; move < 3600; move++) {
    // Moves up to 1,500 units a second.
    const to = { x: 150 * Math.sin(move / 6), y: 160 * Math.sin(move / 97) };
    const start = performance.now();
    controller.movePen({ x: to.x - at.x, y: to.y - at.y });
    const { strokes, currentStroke } = controller.mainLayer;
    canvas.show(strokes, currentStroke);
    view.getImageData(0, 0, 1, 1);
    times.push(performance.now() - start);
    at = to;
  }
  return percentile(times.slice(-300), 0.95);
}

async function picture() {
  const { drawing } = drawForAMinute();
  await renderDrawingPng(drawing);
  const times: number[] = [];
  let longest = 0;
  const watch = new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) longest = Math.max(longest, duration);
  });
  // Only tasks longer than 50 ms are reported.
  watch.observe({ type: 'longtask' });
  for (let round = 0; round < 7; round++) {
    const fresh = drawForAMinute().drawing;
    await new Promise((resolve) => setTimeout(resolve, 100));
    longest = round === 0 ? 0 : longest;
    const start = performance.now();
    await renderDrawingPng(fresh);
    times.push(performance.now() - start);
  }
  await new Promise((resolve) => setTimeout(resolve, 100));
  watch.disconnect();
  return { time: median(times), longest };
}

Object.assign(window, { outlineRatio, penMoves, longStroke, picture });
