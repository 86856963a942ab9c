import type { GameModel } from '../../data/games/GameModel';
import type { TurnOutcome } from '../../data/games/TurnOutcome';
import { fetchGameDrawing } from '../../data/games/turnDrawings';
import { CommandRecorder } from '../../drawing/CommandRecorder';
import { DrawingController } from '../../drawing/DrawingController';
import { applyDrawingEvent, type DrawingEvent } from '../../drawing/drawingEvents';
import { type GameDrawing, newGameDrawing } from '../../records/DrawingData';
import { newUuid } from '../../records/uuid';
import { AdService } from '../../registry/contracts/AdService';
import { GamesService } from '../../registry/contracts/GamesService';
import type { ProgressResult } from '../../registry/contracts/LevelProgressionService';
import { MatchmakingService } from '../../registry/contracts/MatchmakingService';
import { PlayerService } from '../../registry/contracts/PlayerService';
import { service } from '../../registry/services';
import { Bloc } from '../../state/Bloc';
import { delayMilliseconds } from '../../ui/delay';
import { type DrawingFacts, logDrawingStart } from './drawingAnalytics';
import { type DrawTurn, deliverDrawing, publishPicture, settleDrawing } from './sendDrawing';

export type DrawScreenState =
  /** The card that names word and opponent. */
  | { readonly type: 'initial' }
  | { readonly type: 'start' }
  | { readonly type: 'saving' }
  /** The drawing is still on the board. */
  | { readonly type: 'sendFailed'; readonly outcome: Exclude<TurnOutcome, 'stored'> }
  | {
      readonly type: 'finish';
      readonly drawing: GameDrawing;
      readonly picture: Promise<Uint8Array | undefined>;
      /** What the drawing earned. */
      readonly progress?: ProgressResult;
    }
  | { readonly type: 'findOpponent' }
  | { readonly type: 'matchNotFound' }
  | { readonly type: 'matchFound'; readonly game: GameModel; readonly drawing: GameDrawing };

export type DrawEvent =
  | DrawingEvent
  | { readonly type: 'StartDrawingEvent' }
  | { readonly type: 'SendDrawingEvent' }
  /** After a failed send the player returns to the board. */
  | { readonly type: 'KeepDrawingEvent' }
  | { readonly type: 'MatchFoundEvent'; readonly gameId: string }
  | { readonly type: 'MatchWaitOverEvent' };

const introTime = 2000;
/** Nobody waits longer without a sign. */
const longestSend = 15_000;
const matchWait = 5000;

/** Colours are suggested to players who know their tools by now. */
const drawingsBeforeSuggestions = 17;

/** One drawing turn, from the white board until the drawing is handed over. */
export class DrawBloc extends Bloc<DrawEvent, DrawScreenState> {
  readonly controller: DrawingController<GameDrawing>;
  readonly suggestedColors: ReadonlySet<number>;
  private readonly matchId = newUuid();
  private attempts = 0;
  private isSent = false;

  constructor(readonly turn: DrawTurn) {
    super({ type: 'initial' });
    const { game, word, isRandomMatch } = turn;
    const { playerId } = service(PlayerService);
    const canvasId = game.game?.canvasData[playerId]?.id ?? '';
    this.controller = new DrawingController(
      new CommandRecorder(newGameDrawing(game.id, canvasId, playerId, word)),
    );
    this.owned.add(() => this.controller.disposeDrawingController());
    this.suggestedColors = new Set(drawingsSent() >= drawingsBeforeSuggestions ? word.colors : []);
    logDrawingStart(game, word);
    if (isRandomMatch) this.awaitMatch();
    this.owned.after(introTime, () => this.add({ type: 'StartDrawingEvent' }));
  }

  protected handle(event: DrawEvent): void | Promise<void> {
    switch (event.type) {
      case 'StartDrawingEvent':
        if (this.state.type === 'initial') this.emit({ type: 'start' });
        return;
      case 'SendDrawingEvent':
        return this.send();
      case 'KeepDrawingEvent':
        if (this.state.type === 'sendFailed') this.emit({ type: 'start' });
        return;
      case 'MatchFoundEvent':
        return this.meetOpponent(event.gameId);
      case 'MatchWaitOverEvent':
        if (this.state.type === 'findOpponent') this.emit({ type: 'matchNotFound' });
        return;
      default:
        if (!this.isSent) applyDrawingEvent(this.controller, event);
    }
  }

  private async send(): Promise<void> {
    const { controller, turn } = this;
    if (!controller.hasDrawingStrokes || this.isSent || this.state.type === 'saving') return;
    this.emit({ type: 'saving' });
    const drawing = controller.finishDrawing();
    const counts = controller.mainLayer.colorUseCounts;
    const facts: DrawingFacts = {
      drawingNumber: drawingsSent() + 1,
      usedColors: [...counts].filter(([, count]) => count >= 1).map(([color]) => color),
      suggestedColors: this.suggestedColors,
      inspirationUsed: controller.inspirationApplied,
    };
    const attempt = ++this.attempts;
    const fail = (outcome: Exclude<TurnOutcome, 'stored'>) => {
      if (attempt === this.attempts && !this.isSent) this.emit({ type: 'sendFailed', outcome });
    };
    const stopWaiting = this.owned.after(longestSend, () => fail('failed'));
    const outcome = await deliverDrawing(turn, drawing, this.matchId);
    stopWaiting();
    // One that was given up as too slow may still get through, even when the player has left the screen.
    if (outcome !== 'stored') fail(outcome);
    else if (!this.isSent) await this.finish(drawing, facts);
  }

  private async finish(drawing: GameDrawing, facts: DrawingFacts): Promise<void> {
    this.isSent = true;
    if (service(PlayerService).playerId !== drawing.playerId) return;
    const progress = settleDrawing(this.turn, drawing, facts);
    const picture = publishPicture(drawing);
    if (!this.turn.isRandomMatch) {
      await service(AdService).showInterstitial('drawSend');
      this.emit({ type: 'finish', drawing, picture, ...(progress && { progress }) });
      return;
    }
    if (this.state.type !== 'matchFound') this.emit({ type: 'findOpponent' });
    await service(AdService).showInterstitial('drawSend');
    await delayMilliseconds(matchWait);
    this.add({ type: 'MatchWaitOverEvent' });
  }

  private awaitMatch(): void {
    const release = this.owned.add(
      service(MatchmakingService)
        .watchMatch(this.matchId)
        .subscribe({
          next: (match) => {
            if (!match?.matched || !match.gameId) return;
            this.add({ type: 'MatchFoundEvent', gameId: match.gameId });
            queueMicrotask(() => release());
          },
          error: (error) => console.error('The search for an opponent cannot be followed', error),
        }),
    );
  }

  private async meetOpponent(gameId: string): Promise<void> {
    const game = await service(GamesService).cachedGame(gameId);
    if (!game) return this.emit({ type: 'matchNotFound' });
    const [drawing] = await Promise.all([fetchGameDrawing(game), game.loadPlayers()]);
    this.emit({ type: 'matchFound', game, drawing });
  }

  protected override onError(error: unknown, event: DrawEvent): void {
    super.onError(error, event);
    // The game is in the player's list: it can be opened from there.
    if (event.type === 'MatchFoundEvent') this.emit({ type: 'matchNotFound' });
  }
}

function drawingsSent(): number {
  return service(PlayerService).currentPlayer.user.stats?.drawings ?? 0;
}
