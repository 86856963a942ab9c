import { describe, expect, it } from 'vitest';
import type { DrawingCommand } from '../records/DrawingCommand';
import { type DrawingData, newGameDrawing } from '../records/DrawingData';
import { newWord } from '../records/Word';
import { DrawingBoard, type PlayOptions, type ReplayOptions } from './DrawingBoard';
import { chooseReplaySpeed } from './replaySpeed';

const red = 0xffff0000;
const down = (timeDelta = 0): DrawingCommand => ({ type: 'penDown', timeDelta, position: { x: 10, y: 10 } });
const move = (timeDelta: number): DrawingCommand => ({ type: 'movePen', timeDelta, delta: { x: 1, y: 1 } });
const up: DrawingCommand = { type: 'penUp', timeDelta: 0 };

/** Two strokes; the eraser is active at the end. Drawn in 3 s, replayed at 1.5 times that speed. */
const commands: DrawingCommand[] = [
  { type: 'setPenColor', timeDelta: 0, color: red },
  down(),
  ...Array.from({ length: 100 }, () => move(15)),
  up,
  { type: 'setEraserSize', timeDelta: 0, size: 20 },
  down(500),
  ...Array.from({ length: 100 }, () => move(10)),
  up,
];

function play(
  { commands: played = commands, ...options }: ReplayOptions & { commands?: DrawingCommand[] } = {},
  how: PlayOptions = { leadInPause: false },
) {
  const fresh = newGameDrawing('game', 'canvas', 'me', newWord());
  const meta = { ...fresh.meta, canvasSize: { width: 256, height: 300 }, drawingTime: 3000 };
  const drawing: DrawingData = { ...fresh, meta, commands: played };
  const frames = new Set<(now: number) => void>();
  const board = new DrawingBoard(drawing, options, {
    next(callback) {
      frames.add(callback);
      return () => frames.delete(callback);
    },
  });
  const state = { ended: false, now: 0 };
  const run = (milliseconds: number, frame = 16) => {
    for (const end = state.now + milliseconds; state.now < end; ) {
      state.now += Math.min(frame, end - state.now);
      expect(frames.size).toBeLessThanOrEqual(1);
      for (const callback of [...frames]) {
        frames.delete(callback);
        callback(state.now);
      }
    }
  };
  const reset = () => {
    state.ended = false;
    void board.resetDrawingBoard(512, 450, how).then(() => {
      state.ended = true;
    });
    run(1);
  };
  reset();
  const points = () =>
    board.strokes.reduce((sum, { points }) => sum + points.length, 0) + board.currentStroke.points.length;
  return { board, run, reset, points, state };
}

describe('the replay', () => {
  it.each([16, 100])('takes the same time with frames of %i ms', async (frame) => {
    const { board, run, points, state } = play();
    run(500, frame);
    expect(points()).toBeGreaterThan(40);
    expect(points()).toBeLessThanOrEqual(51);
    run(1400, frame);
    expect(board.strokes.length).toBe(1);
    run(200, frame);
    await undefined;
    expect([board.strokes.length, state.ended]).toEqual([2, true]);
  });

  it('runs a single loop after pauses, and starts each pass with the first pen', () => {
    const { board, run, reset, points } = play();
    run(200);
    board.pauseDrawingBoard();
    board.redrawBoard();
    board.redrawBoard();
    board.pauseDrawingBoard();
    const paused = points();
    run(1000);
    expect(points()).toBe(paused);
    board.redrawBoard();
    run(3000);
    expect(board.strokes.length).toBe(2);
    reset();
    run(300);
    expect(board.currentStroke).toMatchObject({ isEraser: false, color: red, width: 16 });
    board.clearDrawingBoard();
    run(3000);
    expect(points()).toBe(0);
  });

  it('fits the drawing to the board', () => {
    const { board } = play({ overrideColor: 0x26000000 }, { leadInPause: false, startIndex: 10_000 });
    const [first, second] = board.strokes;
    expect(first).toMatchObject({ width: 16, color: 0x26000000 });
    expect(first?.points[0]).toEqual({ x: 20, y: 15 });
    expect(second).toMatchObject({ width: 40, isEraser: true });
  });

  it('waits before the first stroke unless only moves take time, and can be skipped', () => {
    const resting = play({}, {});
    resting.run(990);
    expect(resting.points()).toBe(0);
    resting.board.skipReplayWaits();
    resting.run(20);
    expect(resting.board.strokes.length).toBe(2);
    const moving = play({ movesOnlyTiming: true }, {});
    moving.run(1010);
    expect(moving.board.strokes.length).toBe(1);
    expect(moving.board.currentStroke.points.length).toBeGreaterThan(0);
  });

  it('starts again if it repeats', () => {
    const { board, run } = play({ movesOnlyTiming: true }, { repeat: true });
    run(1700);
    expect(board.strokes.length).toBe(2);
    run(1000);
    expect(board.strokes.length).toBe(0);
    run(1700);
    expect(board.strokes.length).toBe(2);
  });
});

it.each([
  [0, 1, 1],
  [121_000, 2, 3],
  [30 * 60_000, 6, 10],
  [31 * 60_000, 6, 6],
])('shows a drawing of %i ms at %f, in events at %f times its speed', (time, standard, event) => {
  expect([chooseReplaySpeed(time), chooseReplaySpeed(time, true)]).toEqual([standard, event]);
});
