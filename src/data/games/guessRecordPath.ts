import type { DocumentPath } from '../../backend/Documents';

export const guessRecordPath = (drawingKey: string, guesserId: string): DocumentPath => [
  'drawings_v3',
  drawingKey,
  'guess_records',
  guesserId,
];
