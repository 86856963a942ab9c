import { describe, expect, it, vi } from 'vitest';
import { BLACK, type DrawingCommand } from '../records/DrawingCommand';
import { type GroupDrawing, newGroupDrawing } from '../records/DrawingData';
import { type InspirationAsset, inspirationAssetShape } from '../records/InspirationAsset';
import { newWord } from '../records/Word';
import { CommandRecorder } from './CommandRecorder';
import { DrawingController } from './DrawingController';

const red = 0xffff0000;
const cat = inspirationAssetShape.read({ id: 'cat' });
const dog = inspirationAssetShape.read({ id: 'dog' });

function start() {
  const clock = { now: 0 };
  const recorder = () =>
    new CommandRecorder(newGroupDrawing('group', 'slot', 7, 'me', newWord()), () => clock.now);
  const controller = new DrawingController<GroupDrawing>(recorder(), { tracingRecorder: recorder() });
  const stroke = (x = 10) => {
    controller.penDown({ x, y: 10 });
    controller.movePen({ x: 3, y: 0 });
    controller.penUp();
  };
  return { clock, controller, stroke, main: controller.mainLayer };
}
const types = (commands: readonly DrawingCommand[]) => commands.map(({ type }) => type).join(' ');

describe('recording', () => {
  it('counts time from the first stroke on and shortens long pauses', () => {
    const { clock, controller, main } = start();
    clock.now = 90_000;
    controller.setPenColor(red);
    clock.now += 500;
    controller.penDown({ x: 1, y: 1 });
    clock.now += 40;
    controller.movePen({ x: 1, y: 1 });
    clock.now += 5000;
    controller.movePen({ x: 1, y: 1 });
    controller.penUp();
    clock.now += 5000;
    controller.setPenColor(BLACK);
    const { commands, meta } = controller.finishDrawing();
    expect(commands.map(({ timeDelta }) => timeDelta)).toEqual([0, 0, 40, 1000, 0, 100]);
    expect(meta.drawingTime).toBe(1140);
    expect(main.recorder.drawing.commands).toEqual(commands);
  });

  it('adds up no rounding errors', () => {
    const { controller, main } = start();
    controller.penDown({ x: 0.004, y: 100 });
    for (let i = 0; i < 1000; i++) controller.movePen({ x: 0.1049, y: -0.0333 });
    const end = main.currentStroke.points.at(-1)!;
    expect(end.x).toBeCloseTo(104.9, 1);
    expect(end.y).toBeCloseTo(66.7, 1);
  });

  it('stays below a finger that is beside the board while the other hand changes the tool', () => {
    const { controller, main } = start();
    controller.penDown({ x: 10, y: 10 });
    controller.movePen({ x: 0, y: -30 });
    controller.activateEraser();
    controller.movePen({ x: 0, y: 50 });
    expect(main.currentStroke.points.at(-1)).toEqual({ x: 10, y: 30 });
  });

  it('ends an open stroke before any other change of the drawing, and goes on with a new tool', () => {
    const { controller, main } = start();
    const draw = (then: () => void) => {
      controller.penDown({ x: 10, y: 10 });
      then();
      controller.movePen({ x: 5, y: 5 });
      controller.penUp();
    };
    draw(() => controller.activateEraser());
    draw(() => controller.undo());
    draw(() => controller.penDown({ x: 20, y: 20 }));
    controller.penDown({ x: 30, y: 30 });
    controller.finishDrawing();
    expect(types(main.recorder.drawing.commands)).toBe(
      'penDown penUp activateEraser penDown movePen penUp penDown penUp undoStroke penDown penUp penDown movePen penUp penDown penUp',
    );
    expect(main.strokes.length).toBe(5);
  });
});

describe('the layer', () => {
  it('counts the strokes of each colour', () => {
    const { controller, stroke, main } = start();
    stroke();
    stroke();
    controller.setPenColor(red);
    stroke();
    controller.undo();
    expect([...main.colorUseCounts]).toEqual([
      [BLACK, 2],
      [red, 0],
    ]);
    controller.trash();
    expect(main.colorUseCounts.size).toBe(0);
    expect(controller.hasContent.value).toBe(false);
    expect(main.tools.color).toBe(red);
  });
});

it('restores everything on the board, including a tracing', () => {
  vi.useFakeTimers();
  const layout = { canvas: { width: 390, height: 405 }, box: { x: 5, y: 6, width: 70, height: 80 } };
  const image = { markApplied: () => {}, layout };
  const { controller, stroke } = start();
  controller.boardFor({ width: 390, height: 405 });
  controller.setPenSize(42);
  stroke();
  controller.save();
  controller.setPenColor(red);
  stroke(20);
  controller.takenImages.push(cat);
  controller.placeInspiration(cat, image);
  controller.startTracing();
  vi.advanceTimersByTime(2000);
  stroke(30);
  controller.activateEraser();
  // The page is closed in the middle of a line.
  controller.penDown({ x: 40, y: 10 });
  const saved = JSON.parse(JSON.stringify(controller.save()));

  const { controller: next } = start();
  next.restore(saved);
  const lay = vi.fn(() => image);
  next.resumeInspiration(lay);
  expect(lay).toHaveBeenCalledWith(cat, layout);
  expect([next.mode.value, next.tools, next.takenImages, next.hasContent.value]).toEqual([
    controller.mode.value,
    controller.tools,
    [cat],
    true,
  ]);
  expect(next.boardFor({ width: 100, height: 100 })).toEqual({ width: 390, height: 405 });
  for (let taps = 0; taps < 5; taps++) next.undo();
  // Undo doesn't touch the strokes that were copied from the drawing.
  expect(next.tracingLayer?.strokes).toEqual(controller.mainLayer.strokes);
  next.penDown({ x: 50, y: 10 });
  expect(next.finishDrawing().commands.slice(0, 12)).toEqual(
    controller.finishDrawing().commands.slice(0, 12),
  );
  vi.useRealTimers();
});

describe('tracing', () => {
  async function trace() {
    const all = start();
    all.stroke();
    all.controller.setPenColor(red);
    all.controller.mode.next({ mode: 'trace', asset: cat });
    return all;
  }

  it('copies the drawing, protects the copy from undo and applies both without a pause', async () => {
    const { clock, controller, stroke, main } = start();
    stroke();
    controller.placeInspiration(cat, { markApplied: () => {} });
    controller.startTracing();
    expect(controller.mode.value.mode).toBe('startTrace');
    await expect.poll(() => controller.mode.value.mode).toBe('trace');
    expect(controller.hasContent.value).toBe(false);
    controller.undo();
    expect(controller.tracingLayer?.strokes.length).toBe(1);
    clock.now += 5000;
    stroke(50);
    expect(controller.hasContent.value).toBe(true);
    controller.applyTracing();
    expect(main.strokes.length).toBe(2);
    expect(types(main.recorder.drawing.commands)).toBe('penDown movePen penUp penDown movePen penUp');
    expect(controller.hasContent.value).toBe(true);
    expect(controller.mode.value.mode).toBe('none');
    expect(controller.finishDrawing().meta.drawingTime).toBe(0);
  });

  it('keeps the tracing when the image is removed, but discards it when another image replaces it', () => {
    vi.useFakeTimers();
    const { controller, stroke, main } = start();
    const ends: unknown[] = [];
    controller.inspirationEnds.subscribe(({ asset, isApplied }) => ends.push([asset.id, isApplied]));
    const place = (asset: InspirationAsset) => controller.placeInspiration(asset, { markApplied: () => {} });
    stroke();
    place(cat);
    controller.startTracing();
    controller.removeInspiration();
    place(dog);
    vi.advanceTimersByTime(2000);
    expect(controller.mode.value).toEqual({ mode: 'position', asset: dog });
    controller.startTracing();
    vi.advanceTimersByTime(2000);
    stroke();
    place(dog);
    expect(controller.mode.value.mode).toBe('trace');
    place(cat);
    expect(main.strokes.length).toBe(1);
    controller.startTracing();
    vi.advanceTimersByTime(2000);
    stroke();
    controller.removeInspiration();
    expect(ends).toEqual([
      ['cat', false],
      ['dog', false],
      ['cat', false],
    ]);
    expect(controller.mode.value.mode).toBe('none');
    expect(controller.placedImage).toBeUndefined();
    expect(controller.hasContent.value).toBe(true);
    expect(types(main.recorder.drawing.commands)).toBe('penDown movePen penUp penDown movePen penUp');
    controller.undo();
    expect(main.strokes.length).toBe(1);
    vi.useRealTimers();
  });

  it('is part of the sent drawing even if it was not applied', async () => {
    const { controller, stroke } = await trace();
    controller.trash();
    expect(controller.hasDrawingStrokes).toBe(false);
    stroke();
    expect(controller.hasDrawingStrokes).toBe(true);
    expect(types(controller.finishDrawing().commands)).toContain('penDown movePen penUp');
  });

  it('draws with the tools that the tray shows on every layer', async () => {
    const { controller, stroke, main } = await trace();
    stroke();
    expect(controller.tracingLayer?.strokes[0]?.color).toBe(red);
    controller.trash();
    expect(main.recorder.drawing.commands).toEqual([]);
    controller.mode.next({ mode: 'none' });
    controller.activateEraser();
    stroke();
    controller.activatePen();
    stroke();
    expect(main.strokes.map(({ color, isEraser }) => [color, isEraser])).toEqual([
      [0xffffffff, true],
      [red, false],
    ]);
  });
});
