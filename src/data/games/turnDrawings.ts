import type { GameDrawing } from '../../records/DrawingData';
import type { GuessRecord } from '../../records/GuessRecord';
import type { Result } from '../../records/Result';
import { Backend } from '../../registry/contracts/Backend';
import { GuessRecordRepository } from '../../registry/contracts/GuessRecordRepository';
import { service } from '../../registry/services';
import { fetchDrawingById } from '../drawings/fetchDrawingById';
import type { GameModel } from './GameModel';
import { drawingToGuess } from './turnRules';

const fetchDrawing = async (drawingKey = '') =>
  (await fetchDrawingById(service(Backend).documents, drawingKey)) as GameDrawing;

const myDrawingKey = ({ game, playerId }: GameModel) => game?.canvasData[playerId]?.currentDrawingKey;

/** Returns the opponent's drawing that the player has to guess. */
export function fetchGameDrawing(model: GameModel): Promise<GameDrawing> {
  return fetchDrawing(drawingToGuess(model.game, model.playerId));
}

/** Returns the player's own last drawing in this game. */
export function loadMyDrawing(model: GameModel): Promise<GameDrawing> {
  return fetchDrawing(myDrawingKey(model));
}

/** Returns how the opponent guessed the player's last drawing. */
export function loadOpponentGuessRecord(model: GameModel): Promise<Result<GuessRecord>> {
  return service(GuessRecordRepository).fetchGuessRecord(myDrawingKey(model) ?? '', model.opponentId);
}
