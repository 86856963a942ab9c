import type { GameModel } from '../../data/games/GameModel';
import { fetchGameDrawing } from '../../data/games/turnDrawings';
import { CommandRecorder } from '../../drawing/CommandRecorder';
import { DrawingController } from '../../drawing/DrawingController';
import { applyDrawingEvent, type DrawingEvent } from '../../drawing/drawingEvents';
import { isColorRecommendationIntroDue } from '../../economy/palette/colorRecommendationIntro';
import { type GameDrawing, newGameDrawing } from '../../records/DrawingData';
import { TrackingFtueStep } from '../../records/tracking';
import { newUuid } from '../../records/uuid';
import { AdService } from '../../registry/contracts/AdService';
import { FtueProgressService, FtueStep } from '../../registry/contracts/FtueProgressService';
import { GamesService } from '../../registry/contracts/GamesService';
import type { ProgressResult } from '../../registry/contracts/LevelProgressionService';
import { MatchmakingService } from '../../registry/contracts/MatchmakingService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { logFtueStep } from '../../services/analytics/logFtueStep';
import { Bloc } from '../../state/Bloc';
import { delayMilliseconds } from '../../ui/delay';
import { nextFrame } from '../../ui/motion/nextFrame';
import type { KeptMove } from '../keptMoves';
import { type FailedOutcome, MoveSender } from '../MoveSender';
import { type DrawingFacts, logDrawingStart } from './drawingAnalytics';
import { type DrawTurn, deliverDrawing, publishPicture, settleDrawing } from './sendDrawing';

export type DrawScreenState =
  /** The card that names word and opponent. */
  | { readonly type: 'initial' }
  /** Steps of the first drawing ever: pick a size, pick a colour, draw. */
  | { readonly type: 'showPencilFtue' | 'showColorPaletteFtue' | 'showStartDrawingFtue' }
  /** The way is free, but nothing has been drawn yet. */
  | { readonly type: 'disableSendButton' }
  | { readonly type: 'start' }
  /** The player learns that some colours suit the word. */
  | { readonly type: 'showInkConsumableFtue' }
  | { readonly type: 'saving' }
  /** The drawing is still on the board. */
  | { readonly type: 'sendFailed'; readonly outcome: FailedOutcome }
  | ({ readonly type: 'finish' } & SentDrawing)
  | { readonly type: 'findOpponent' }
  | { readonly type: 'matchNotFound' }
  | { readonly type: 'matchFound'; readonly game: GameModel; readonly drawing: GameDrawing };

export interface SentDrawing {
  readonly drawing: GameDrawing;
  /** Undefined when it could not be painted. */
  readonly picture: Promise<Uint8Array | undefined>;
  /** Of all that the player has sent, this one included. */
  readonly drawingNumber: number;
  /** What the drawing earned. */
  readonly progress?: ProgressResult;
}

export type DrawEvent =
  | DrawingEvent
  | { readonly type: 'StartDrawingEvent' }
  | { readonly type: 'StartDrawingHintElapsedEvent' }
  | { readonly type: 'SendDrawingEvent' }
  /** After a failed send the player returns to the board. */
  | { readonly type: 'KeepDrawingEvent' }
  | { readonly type: 'MatchFoundEvent'; readonly gameId: string }
  | { readonly type: 'MatchWaitOverEvent' };

const introTime = 2000;
const startHintTime = 3000;
const colorIntroTime = 2000;
const matchWait = 5000;
/** First the next screen comes up. */
const pictureDelay = 600;
/** Colours are suggested to players who know their tools by now. */
const drawingsBeforeSuggestions = 17;

/** One drawing turn, from the white board until the drawing is handed over. */
export class DrawBloc extends Bloc<DrawEvent, DrawScreenState> {
  readonly controller: DrawingController<GameDrawing>;
  readonly suggestedColors: ReadonlySet<number>;
  /** Of all that the player has sent, this one included. */
  private readonly drawingNumber = drawingsSent() + 1;
  private readonly isFirstDrawing: boolean;
  private readonly matchId = newUuid();
  private readonly sender: MoveSender;
  private finished?: { readonly drawing: GameDrawing; readonly facts: DrawingFacts };
  private isSent = false;

  constructor(readonly turn: DrawTurn) {
    super({ type: 'initial' });
    const { game, word, isRandomMatch } = turn;
    const { playerId } = service(OwnPlayer);
    const canvasId = game.game?.canvasData[playerId]?.id ?? '';
    this.controller = new DrawingController(
      new CommandRecorder(newGameDrawing(game.id, canvasId, playerId, word)),
    );
    this.resources.add(() => this.controller.disposeDrawingController());
    this.sender = new MoveSender({
      playerId,
      send: () => deliverDrawing(turn, this.finished!.drawing, this.matchId),
      move: () => this.move(),
      onStored: () => void this.settle(),
      onFailed: (outcome) => this.emit({ type: 'sendFailed', outcome }),
    });
    this.resources.add(() => this.sender.close());
    this.suggestedColors = new Set(this.drawingNumber > drawingsBeforeSuggestions ? word.colors : []);
    this.isFirstDrawing = this.drawingNumber === 1 && service(FtueProgressService).shouldShowDrawTutorial;
    logDrawingStart(game, word);
    if (isRandomMatch) this.awaitMatch();
    if (this.isFirstDrawing) {
      this.emit({ type: 'showPencilFtue' });
      logFtueStep(TrackingFtueStep.drawing);
    } else {
      this.resources.after(introTime, () => this.add({ type: 'StartDrawingEvent' }));
    }
  }

  protected handle(event: DrawEvent): void | Promise<void> {
    switch (event.type) {
      case 'StartDrawingEvent':
        if (this.state.type !== 'initial') return;
        this.emit({ type: 'start' });
        if (this.suggestedColors.size > 0 && isColorRecommendationIntroDue()) this.introduceColors();
        return;
      case 'StartDrawingHintElapsedEvent':
        if (this.state.type === 'showStartDrawingFtue') this.emit({ type: 'disableSendButton' });
        return;
      case 'SendDrawingEvent':
        return this.send();
      case 'KeepDrawingEvent':
        if (this.state.type !== 'sendFailed') return;
        this.sender.takeBack();
        return this.emit({ type: 'start' });
      case 'MatchFoundEvent':
        return this.meetOpponent(event.gameId);
      case 'MatchWaitOverEvent':
        if (this.state.type === 'findOpponent') this.emit({ type: 'matchNotFound' });
        return;
      default:
        if (this.isSent) return;
        applyDrawingEvent(this.controller, event);
        this.advanceTutorial(event);
    }
  }

  protected override onError(error: unknown, event: DrawEvent): void {
    super.onError(error, event);
    // The new game stands in the player's list and can be opened from there.
    if (event.type === 'MatchFoundEvent') this.emit({ type: 'matchNotFound' });
  }

  private advanceTutorial({ type }: DrawingEvent): void {
    const step = this.state.type;
    if (type === 'PenSizeEvent' && step === 'showPencilFtue') this.emit({ type: 'showColorPaletteFtue' });
    if (type === 'PenColorEvent' && step === 'showColorPaletteFtue') {
      this.emit({ type: 'showStartDrawingFtue' });
      this.resources.after(startHintTime, () => this.add({ type: 'StartDrawingHintElapsedEvent' }));
    }
    if (type === 'PenDownEvent' && (step === 'showStartDrawingFtue' || step === 'disableSendButton')) {
      logFtueStep(TrackingFtueStep.drawingStart);
      service(FtueProgressService).markFtueStepDone(FtueStep.drawFtue);
      this.emit({ type: 'start' });
    }
  }

  /** Not into the middle of a stroke. */
  private introduceColors(): void {
    this.resources.after(colorIntroTime, () => {
      if (this.state.type !== 'start') return;
      if (this.controller.activeLayer.isDrawing) this.introduceColors();
      else this.emit({ type: 'showInkConsumableFtue' });
    });
  }

  private send(): Promise<void> | undefined {
    const { controller } = this;
    if (!controller.hasDrawingStrokes || this.isSent || this.state.type === 'saving') return undefined;
    const counts = controller.mainLayer.colorUseCounts;
    this.finished = {
      drawing: controller.finishDrawing(),
      facts: {
        drawingNumber: this.drawingNumber,
        usedColors: [...counts].filter(([, count]) => count >= 1).map(([color]) => color),
        suggestedColors: this.suggestedColors,
        inspirationUsed: controller.inspirationApplied,
      },
    };
    this.emit({ type: 'saving' });
    return this.sender.send();
  }

  private move(): KeptMove {
    const { drawing, facts } = this.finished!;
    const { game, isNewGame } = this.turn;
    return {
      type: 'drawing',
      drawingId: drawing.id,
      ...(game.game && { game: game.game }),
      isNewGame,
      matchId: this.matchId,
      facts: { ...facts, suggestedColors: [...facts.suggestedColors] },
    };
  }

  /** The drawing got through, maybe after the player has left the screen. */
  private async settle(): Promise<void> {
    const { drawing, facts } = this.finished!;
    this.isSent = true;
    if (this.isFirstDrawing) logFtueStep(TrackingFtueStep.drawingSend);
    const progress = settleDrawing(this.turn, drawing, facts);
    const picture = delayMilliseconds(pictureDelay).then(() => publishPicture(drawing));
    if (this.turn.isRandomMatch && this.state.type !== 'matchFound') this.emit({ type: 'findOpponent' });
    await service(AdService).showInterstitial('drawSend');
    if (this.turn.isRandomMatch) {
      this.resources.after(matchWait, () => this.add({ type: 'MatchWaitOverEvent' }));
    } else {
      const { drawingNumber } = this;
      await nextFrame();
      this.emit({ type: 'finish', drawing, picture, drawingNumber, ...(progress && { progress }) });
    }
  }

  private awaitMatch(): void {
    const matches = service(MatchmakingService).watchMatch(this.matchId);
    const release = this.resources.add(
      matches.subscribe({
        next: (match) => {
          if (!match?.matched || !match.gameId) return;
          queueMicrotask(() => release());
          this.add({ type: 'MatchFoundEvent', gameId: match.gameId });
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
}

function drawingsSent(): number {
  return service(OwnPlayer).currentPlayer.user.stats?.drawings ?? 0;
}
