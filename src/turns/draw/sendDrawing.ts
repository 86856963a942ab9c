import { saveGameDrawing } from '../../data/drawings/saveGameDrawing';
import type { GameModel } from '../../data/games/GameModel';
import { outcomeOfRefusal, type TurnOutcome } from '../../data/games/TurnOutcome';
import { actionOf } from '../../data/progression/actionOf';
import { type DrawingFacts, logGameDrawingComplete } from '../../drawScreen/drawingAnalytics';
import { payForDrawing } from '../../drawScreen/payForDrawing';
import type { GameDrawing } from '../../records/DrawingData';
import { TrackingEvent } from '../../records/tracking';
import type { Word } from '../../records/Word';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { Backend } from '../../registry/contracts/Backend';
import { ChatService } from '../../registry/contracts/ChatService';
import { GamesService } from '../../registry/contracts/GamesService';
import {
  LevelProgressionService,
  type ProgressResult,
} from '../../registry/contracts/LevelProgressionService';
import { MatchmakingService } from '../../registry/contracts/MatchmakingService';
import { WordService } from '../../registry/contracts/WordService';
import { service } from '../../registry/services';
import { gameProperties } from '../../services/games/gameProperties';
import { whenStill } from '../../state/waits';

/** A turn in which the player draws in a game of two. */
export interface DrawTurn {
  readonly game: GameModel;
  readonly word: Word;
  /** True if the opponent is found after the drawing was sent. */
  readonly isRandomMatch: boolean;
  readonly isNewGame: boolean;
}

/**
 * Stores the drawing and then sends it to the game's opponent, or queues it under `matchId` for a random match. Safe
 * to call again with the same drawing after a failure. The signal aborts the request if it hasn't been sent yet.
 */
export async function deliverDrawing(
  { game, isRandomMatch }: DrawTurn,
  drawing: GameDrawing,
  matchId: string,
  signal?: AbortSignal,
): Promise<TurnOutcome> {
  try {
    await saveGameDrawing(service(Backend).documents, drawing, signal);
  } catch (error) {
    console.error('A drawing could not be stored', error);
    return outcomeOfRefusal(error);
  }
  if (signal?.aborted) return 'failed';
  if (!isRandomMatch) return service(GamesService).sendDrawingTurn(game, drawing.id, signal);
  const isQueued = await service(MatchmakingService).requestRandomMatch(matchId, drawing.id, signal);
  return isQueued ? 'stored' : 'failed';
}

/**
 * Called when a drawing has been sent. Takes its cost, remembers the word, tells the chat, logs the drawing and
 * returns the gained experience.
 */
export function settleDrawing(
  turn: DrawTurn,
  drawing: GameDrawing,
  facts: DrawingFacts,
): ProgressResult | undefined {
  payForDrawing(facts);
  // First, since the game may be closed at any time now.
  const words = service(WordService);
  if (turn.word.wordType === 'dailySpecial') words.markDailySpecialWordSelected();
  void words.updateWordUsage(turn.word, facts.drawingNumber);
  void whenStill().then(() => reportDrawing(turn, drawing, facts));
  if (turn.isRandomMatch) return undefined;
  // Not the id of `turn.game`: if the opponent started a game at the same moment, that model may stand for theirs now.
  void service(ChatService).sendGameDrawingMessage(drawing.gameId, drawing.id);
  return service(LevelProgressionService).addActionXp(actionOf('draw', turn.word));
}

function reportDrawing(
  { game, word, isRandomMatch, isNewGame }: DrawTurn,
  drawing: GameDrawing,
  facts: DrawingFacts,
): void {
  const place = gameProperties(game);
  logGameDrawingComplete(game.game ? place : { ...place, game_type: 'random' }, drawing, facts);
  const analytics = service(AppAnalytics);
  if (isRandomMatch) {
    analytics.logEvent(TrackingEvent.randomMatchQueue, { word: word.word });
  } else if (isNewGame) {
    const { game_id, game_type } = gameProperties(game);
    analytics.logEvent(TrackingEvent.newGameCreated, { game_id, game_type });
  }
}
