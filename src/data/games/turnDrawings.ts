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

/** The opponent's drawing that waits for the player's guess. Fails when it can't be read. */
export function fetchGameDrawing(model: GameModel): Promise<GameDrawing> {
  return fetchDrawing(drawingToGuess(model.game, model.playerId));
}

/** The player's own last drawing in this game. Fails when it can't be read. */
export function loadMyDrawing(model: GameModel): Promise<GameDrawing> {
  return fetchDrawing(myDrawingKey(model));
}

/** How the opponent guessed it. */
export function loadOpponentGuessRecord(model: GameModel): Promise<Result<GuessRecord>> {
  return service(GuessRecordRepository).fetchGuessRecord(myDrawingKey(model) ?? '', model.opponentId);
}
