import { expect, test } from 'vitest';
import { ReplayPen } from '../../src/drawing/ReplayPen';
import { decodeDrawingText } from '../../src/records/drawingStream';
import { canvasSize } from './drawByHand';
import { drawLibrary } from './drawLibrary';

test('every word of the list becomes a drawing that stays on the board', () => {
  const drawings = Object.entries(drawLibrary());
  expect(drawings.length).toBeGreaterThan(200);
  for (const [word, { commands, time }] of drawings) {
    const pen = new ReplayPen(canvasSize, canvasSize);
    for (const command of decodeDrawingText(commands)) pen.apply(command);
    const points = pen.strokes.flatMap((stroke) => stroke.points);
    const [x, y] = [points.map((point) => point.x), points.map((point) => point.y)];
    expect(Math.min(...x, ...y), word).toBeGreaterThan(4);
    expect(Math.max(...x), word).toBeLessThan(canvasSize.width - 4);
    expect(Math.max(...y), word).toBeLessThan(canvasSize.height - 4);
    expect(time, word).toBeGreaterThan(1500);
    expect(time, word).toBeLessThan(20_000);
  }
});
