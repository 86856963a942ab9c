import type { Argb } from '../records/DrawingCommand';
import type { DrawingData } from '../records/DrawingData';
import type { Word, WordDifficulty } from '../records/Word';
import { renderDrawingPng } from './renderDrawingPng';

export type DrawAction = 'drawEasy' | 'drawMedium' | 'drawHard';

const actionFor: Readonly<Record<WordDifficulty, DrawAction>> = {
  easy: 'drawEasy',
  medium: 'drawMedium',
  hard: 'drawHard',
};

/** What finishing a drawing asks of the player's other services. */
export interface DrawingSaveSteps<Drawing extends DrawingData, Progress> {
  /** What the drawing will earn, worked out before anything changes. */
  previewActionXp(action: DrawAction): Promise<Progress | undefined> | Progress | undefined;
  saveDrawingRecord(drawing: Drawing): Promise<void>;
  consumeDrawingColors(colors: readonly Argb[]): unknown;
  addActionXp(action: DrawAction): Promise<unknown>;
  uploadDrawingPng(drawingId: string, png: Uint8Array): unknown;
}

/**
 * Stores a finished drawing, then pays for its colours, earns its experience and sends off its picture.
 * Fails only when the record could not be stored; nothing has been spent or earned then.
 */
export async function saveAndUploadDrawing<Drawing extends DrawingData, Progress>(
  steps: DrawingSaveSteps<Drawing, Progress>,
  word: Word,
  colorUseCounts: ReadonlyMap<Argb, number>,
  drawing: Drawing,
  render: (drawing: Drawing) => Promise<Uint8Array | undefined> = renderDrawingPng,
): Promise<Progress | undefined> {
  const action = actionFor[word.difficulty];
  // The player may go on drawing while this runs.
  const usedColors = [...colorUseCounts].filter(([, count]) => count >= 1).map(([color]) => color);
  const progress = await steps.previewActionXp(action);
  await steps.saveDrawingRecord(drawing);
  if (usedColors.length > 0) steps.consumeDrawingColors(usedColors);
  await steps.addActionXp(action);
  try {
    const png = await render(drawing);
    if (png) steps.uploadDrawingPng(drawing.id, png);
  } catch (error) {
    console.error('The picture of a drawing could not be made', error);
  }
  return progress;
}
