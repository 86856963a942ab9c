import { Timestamp } from '../../src/backend/Timestamp';
import { sentDrawing } from '../../src/data/games/turnRules';
import type { DrawingCommand } from '../../src/records/DrawingCommand';
import { gameDrawingToMap, newGameDrawing } from '../../src/records/DrawingData';
import { gameDataToJson, newGameData } from '../../src/records/GameData';
import { newWord } from '../../src/records/Word';
import type { OpenGame } from './openGame';
import type { GuestPlayer } from './players';

/** Players can't send an empty drawing. */
const dot: readonly DrawingCommand[] = [
  { type: 'penDown', timeDelta: 0, position: { x: 180, y: 180 } },
  { type: 'penUp', timeDelta: 1 },
];

/** Creates a game in which a drawing has just been sent. Returns the game's id. */
export function sendDrawing(game: OpenGame, from: GuestPlayer, to: GuestPlayer): string {
  const created = newGameData(from.id, to.id, 'friends');
  const drawing = newGameDrawing(created.id, 'canvas', from.id, { ...newWord(), word: 'CAT' });
  const canvasSize = { width: 360, height: 360 };
  const meta = { ...drawing.meta, canvasSize, endedAt: Timestamp.now(), drawingTime: 1 };
  game.documents((documents) => {
    documents.set(['drawings_v3', drawing.id], gameDrawingToMap({ ...drawing, commands: dot, meta }));
    documents.set(
      ['games_v1', created.id],
      gameDataToJson(sentDrawing(created, from.id, drawing.id, Timestamp.now())!),
    );
  });
  return created.id;
}
