import { Timestamp } from '../../src/backend/Timestamp';
import { type GameDrawing, gameDrawingToMap, newGameDrawing } from '../../src/records/DrawingData';
import { documentPath } from '../../src/records/documentPath';
import { newWord, type Word } from '../../src/records/Word';
import type { TestServer } from './testServer';

type Details = Partial<GameDrawing> & { readonly word?: Partial<Word> };

export function finishedDrawing(playerId: string, { word, ...details }: Details = {}): GameDrawing {
  const drawing = newGameDrawing('', 'canvas', playerId, { ...newWord(), word: 'CAT', ...word });
  const finished = { canvasSize: { width: 10, height: 10 }, endedAt: Timestamp.now(), drawingTime: 1 };
  return { ...drawing, meta: { ...drawing.meta, ...finished }, ...details };
}

/** Stores a drawing, so that the player can send it. */
export function storeDrawing({ services }: TestServer, playerId: string, details?: Details): GameDrawing {
  const drawing = finishedDrawing(playerId, details);
  services.commits.run((documents) =>
    documents.set(documentPath('drawings_v3', drawing.id), gameDrawingToMap(drawing)),
  );
  return drawing;
}
