import { describe, expect, it } from 'vitest';
import { Timestamp } from '../backend/Timestamp';
import {
  type DrawingMeta,
  drawingImagePath,
  gameDrawingToMap,
  groupDrawingToMap,
  newGameDrawing,
  newGroupDrawing,
  readGameDrawingMap,
  readGroupDrawingMap,
} from './DrawingData';
import { newWord } from './Word';

const sent = (meta: DrawingMeta): DrawingMeta => ({
  ...meta,
  canvasSize: { width: 390, height: 405 },
  endedAt: Timestamp.now(),
  drawingTime: 1234,
});

describe('drawing records', () => {
  it('can be stored only once the drawing was sent, and are read back unchanged', () => {
    const fresh = newGroupDrawing('group', 'slot', 7, 'me', { ...newWord(), word: 'rocket', keywords: [] });
    expect(() => groupDrawingToMap(fresh)).toThrow();
    const drawing = {
      ...fresh,
      meta: sent(fresh.meta),
      commands: [{ type: 'penUp', timeDelta: 3 } as const],
    };
    const stored = groupDrawingToMap(drawing);
    expect(stored.archived).toBeNull();
    const { colors, ...word } = drawing.meta.word;
    expect(readGroupDrawingMap(stored)).toEqual({ ...drawing, meta: { ...drawing.meta, word } });
    expect(() => readGameDrawingMap(stored)).toThrow('cid');
  });

  it('reads drawings that come with the game, with times as texts and without a version', () => {
    const drawing = newGameDrawing('game', 'canvas', 'me', newWord());
    const { v, ...stored } = gameDrawingToMap({ ...drawing, meta: sent(drawing.meta) });
    const shipped = JSON.parse(JSON.stringify(stored));
    shipped.meta.ct = '2024-05-06T07:08:09Z';
    const read = readGameDrawingMap(shipped);
    expect(read.version).toBe(0);
    expect(read.meta.createdAt.toMillis()).toBe(Date.UTC(2024, 4, 6, 7, 8, 9));
  });

  it('refuses ids that could lead to another picture', () => {
    expect(drawingImagePath('abc-1_2')).toBe('game/drawings//abc-1_2.png');
    expect(() => drawingImagePath('../other')).toThrow();
  });
});
