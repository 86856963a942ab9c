import type { TurnOutcome } from '../../data/games/TurnOutcome';
import { type Drawn, DrawRound, type DrawRoundDelegate } from '../../drawing/DrawRound';
import { publishPicture } from '../../drawing/publishPicture';
import { colorSuggestions } from '../../drawScreen/colorSuggestions';
import { logDrawingStart } from '../../drawScreen/drawingAnalytics';
import { type GameDrawing, gameDrawingToMap, newGameDrawing } from '../../records/DrawingData';
import { drawingsMade } from '../../records/PlayerRecord';
import { TrackingFtueStep } from '../../records/tracking';
import { newUuid } from '../../records/uuid';
import { AdService } from '../../registry/contracts/AdService';
import { FtueProgressService } from '../../registry/contracts/FtueProgressService';
import type { ProgressResult } from '../../registry/contracts/LevelProgressionService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { logFtueStep } from '../../services/analytics/logFtueStep';
import { gameProperties } from '../../services/games/gameProperties';
import { drawingDraft } from '../../services/turns/unsentDrawing';
import { whenStill } from '../../state/waits';
import { MoveBackup } from '../MoveBackup';
import type { PendingDrawing } from '../pendingMoves';
import { FirstDrawingGuide } from './FirstDrawingGuide';
import { OpponentSearch } from './OpponentSearch';
import { type DrawTurn, deliverDrawing, settleDrawing } from './sendDrawing';

export type GameDrawResult =
  | ({ readonly type: 'finish' } & SentDrawing)
  /** The drawing is stored, and an opponent for it is being searched. */
  | { readonly type: 'searching'; readonly search: OpponentSearch };

export interface SentDrawing {
  readonly drawing: GameDrawing;
  /** Resolves to undefined if the picture could not be painted. */
  readonly picture: Promise<Uint8Array | undefined>;
  /** Number of drawings that the player has sent, including this one. */
  readonly drawingNumber: number;
  /** The experience gained by the drawing. */
  readonly progress?: ProgressResult;
}

/** Milliseconds until the hint about colours. The card with word and opponent must be gone by then. */
const colorIntroTime = 4000;

/** A drawing for a game of two. In a random match the opponent is found after it was sent. */
export class GameDraw implements DrawRoundDelegate<GameDrawing, GameDrawResult> {
  readonly backup;
  readonly round: DrawRound<GameDrawing, GameDrawResult>;
  readonly guide: FirstDrawingGuide;
  private readonly drawingNumber = drawingsMade(service(OwnPlayer).currentPlayer) + 1;
  private readonly matchId = newUuid();
  private readonly search: OpponentSearch | undefined;

  constructor(readonly turn: DrawTurn) {
    const { game, word, isRandomMatch, isNewGame } = turn;
    const { playerId } = service(OwnPlayer);
    const canvasId = game.game?.canvasData[playerId]?.id ?? '';
    this.backup = new MoveBackup<Drawn<GameDrawing>>((drawn) => this.moveOf(drawn));
    this.round = new DrawRound(newGameDrawing(game.id, canvasId, playerId, word), this, {
      ...colorSuggestions(word, this.drawingNumber, colorIntroTime),
      draft: drawingDraft(game.game ? { game: game.game, isNewGame } : 'anybody', word),
    });
    const isGuided = this.drawingNumber === 1 && service(FtueProgressService).shouldShowDrawTutorial;
    this.guide = new FirstDrawingGuide(this.round, isGuided);
    if (isRandomMatch) this.search = new OpponentSearch(this.matchId);
  }

  begin(): void {
    this.guide.begin();
    logDrawingStart(gameProperties(this.turn.game), this.turn.word);
  }

  store({ drawing }: Drawn<GameDrawing>, signal: AbortSignal): Promise<TurnOutcome> {
    return this.turn.game.noteMove(deliverDrawing(this.turn, drawing, this.matchId, signal));
  }

  async settle({ drawing, ...facts }: Drawn<GameDrawing>): Promise<GameDrawResult> {
    const { drawingNumber, search } = this;
    if (this.guide.isDue) logFtueStep(TrackingFtueStep.drawingSend);
    const progress = settleDrawing(this.turn, drawing, { ...facts, drawingNumber });
    const picture = whenStill().then(() => publishPicture(drawing));
    const ad = service(AdService).showInterstitial('drawSend');
    if (search) {
      void ad.then(() => search.startWaiting());
      return { type: 'searching', search };
    }
    await ad;
    return { type: 'finish', drawing, picture, drawingNumber, ...(progress && { progress }) };
  }

  close(): void {
    this.search?.close();
    this.guide.close();
    this.round.close();
  }

  private moveOf({ drawing, suggestedColors, ...facts }: Drawn<GameDrawing>): PendingDrawing {
    const { game, isNewGame } = this.turn;
    const { drawingNumber, matchId } = this;
    return {
      type: 'drawing',
      drawingId: drawing.id,
      drawing: gameDrawingToMap(drawing),
      ...(game.game && { game: game.game }),
      isNewGame,
      matchId,
      facts: { ...facts, drawingNumber, suggestedColors: [...suggestedColors] },
    };
  }
}
