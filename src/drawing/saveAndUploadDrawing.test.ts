import { expect, it, vi } from 'vitest';
import { emptyDrawing } from '../records/DrawingData';
import { newWord } from '../records/Word';
import { saveAndUploadDrawing } from './saveAndUploadDrawing';

function run(failing?: 'record' | 'picture') {
  const done: string[] = [];
  const steps = {
    previewActionXp: (action: string) => `preview ${action}`,
    saveDrawingRecord: async () => {
      if (failing === 'record') throw new Error('offline');
      done.push('saved');
    },
    consumeDrawingColors: (colors: readonly number[]) => done.push(`colors ${colors}`),
    addActionXp: async (action: string) => done.push(action),
    uploadDrawingPng: (id: string) => done.push(`picture ${id}`),
  };
  const render = async () => {
    if (failing === 'picture') throw new Error('no memory');
    return new Uint8Array(1);
  };
  const counts = new Map([
    [1, 2],
    [2, 0],
  ]);
  const word = { ...newWord(), difficulty: 'medium' as const };
  return { done, result: saveAndUploadDrawing(steps, word, counts, { ...emptyDrawing, id: 'a' }, render) };
}

it('spends and earns only for a drawing that is stored', async () => {
  const good = run();
  expect(await good.result).toBe('preview drawMedium');
  expect(good.done).toEqual(['saved', 'colors 1', 'drawMedium', 'picture a']);
  const lost = run('record');
  await expect(lost.result).rejects.toThrow('offline');
  expect(lost.done).toEqual([]);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const bare = run('picture');
  expect(await bare.result).toBe('preview drawMedium');
  expect(bare.done).toEqual(['saved', 'colors 1', 'drawMedium']);
});
