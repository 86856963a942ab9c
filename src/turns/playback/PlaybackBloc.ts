import type { GameModel } from '../../data/games/GameModel';
import type { TurnOutcome } from '../../data/games/TurnOutcome';
import { DrawingBoard } from '../../drawing/DrawingBoard';
import { applyGuessCommand } from '../../guessing/board/applyGuessCommand';
import { BoardStage } from '../../guessing/board/BoardStage';
import { restoreTileBoard } from '../../guessing/board/TileBoard';
import { GuessLogPlayer } from '../../guessing/GuessLogPlayer';
import type { GameDrawing } from '../../records/DrawingData';
import type { GuessCommand } from '../../records/GuessCommand';
import type { GuessRecord } from '../../records/GuessRecord';
import { TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { GamesService } from '../../registry/contracts/GamesService';
import { service } from '../../registry/services';
import { gameProperties } from '../../services/games/gameNavigation';
import { delayMilliseconds } from '../../ui/delay';
import type { KeptMove } from '../keptMoves';
import { earnWordCoins, type WonCoins } from '../results/earnWordCoins';
import { TurnBloc, type TurnEndState } from '../TurnBloc';

export type PlaybackScreenState =
  /** Tells that the drawing was guessed and offers to watch how. */
  | { readonly type: 'initial' }
  | { readonly type: 'start' }
  /** All has been shown, or nothing of it; the turn is being handed back. */
  | { readonly type: 'ended' }
  | { readonly type: 'win'; readonly coins: WonCoins }
  | { readonly type: 'giveUp' }
  | TurnEndState;

export type PlaybackEvent =
  | { readonly type: 'PlaybackStartEvent' }
  | { readonly type: 'PlaybackSkipEvent' }
  | { readonly type: 'PlaybackFastForwardEvent' }
  | { readonly type: 'PlaybackPauseEvent' }
  | { readonly type: 'PlaybackResumeEvent' }
  /** Tries again to hand the turn back. */
  | { readonly type: 'PlaybackSaveEvent' }
  | { readonly type: 'PlaybackContinueEvent' };

const praisePerLetter = 300;

/** The artist watches how the drawing was guessed; then the game goes on. */
export class PlaybackBloc extends TurnBloc<PlaybackEvent, PlaybackScreenState> {
  readonly replay: DrawingBoard;
  readonly stage: BoardStage;
  private readonly player: GuessLogPlayer;
  /** The player wanted to see how it went. */
  isWatched = false;
  private isOver = false;

  constructor(
    game: GameModel,
    readonly drawing: GameDrawing,
    readonly record: GuessRecord,
  ) {
    super(game, { type: 'initial' });
    this.replay = new DrawingBoard(drawing);
    this.stage = new BoardStage(restoreTileBoard(drawing.meta.word.word, record.tileSet));
    this.player = new GuessLogPlayer(
      record.commands,
      (command) => this.apply(command),
      // A log that was cut short still ends.
      () => this.end(),
    );
    for (const part of [this.replay, this.stage, this.player]) this.resources.add(() => part.close());
    const { game_id, game_type } = gameProperties(game);
    service(AppAnalytics).logEvent(TrackingEvent.playbackStart, { game_id, game_type });
  }

  get wasGuessed(): boolean {
    return this.record.result?.guessed ?? false;
  }

  protected handle(event: PlaybackEvent): void | Promise<void> {
    const { replay, player } = this;
    switch (event.type) {
      case 'PlaybackStartEvent':
        return this.start();
      case 'PlaybackSkipEvent':
        if (!this.isOver) this.log(TrackingEvent.playbackSkip);
        return this.end();
      case 'PlaybackFastForwardEvent':
        replay.skipReplayWaits();
        this.stage.instant = true;
        return player.fastForward();
      case 'PlaybackPauseEvent':
        replay.pauseDrawingBoard();
        return player.pause();
      case 'PlaybackResumeEvent':
        replay.redrawBoard();
        return player.resume();
      case 'PlaybackSaveEvent':
        return this.save();
      case 'PlaybackContinueEvent':
        return this.goOn();
    }
  }

  private start(): void {
    if (this.state.type !== 'initial' || this.isOver) return;
    this.isWatched = true;
    this.emit({ type: 'start' });
    void this.replay.playDrawing();
    this.player.start();
    this.log(TrackingEvent.playbackWatch);
  }

  private async apply(command: GuessCommand): Promise<void> {
    if (command.type === 'giveUp') return this.end();
    if (command.type === 'success') {
      const letters = this.drawing.meta.word.word.length;
      this.praise = this.stage.landed().then(() => delayMilliseconds(praisePerLetter * letters));
      return this.end();
    }
    this.stage.apply(applyGuessCommand(this.stage.board, command));
  }

  /** Once, however the playback came to its end. */
  private end(): void | Promise<void> {
    if (this.isOver) return;
    this.isOver = true;
    this.emit({ type: 'ended' });
    this.player.close();
    this.replay.skipReplayWaits();
    return this.save();
  }

  protected store(): Promise<TurnOutcome> {
    return service(GamesService).handBackTurn(this.game);
  }

  protected move(): KeptMove {
    const { id: drawingId, meta } = this.drawing;
    const { colors: _, ...word } = meta.word;
    return { type: 'playback', gameId: this.game.id, drawingId, ...(this.wasGuessed && { word }) };
  }

  protected async settle(): Promise<void> {
    this.log(TrackingEvent.playbackComplete);
    const coins = this.wasGuessed ? earnWordCoins(this.drawing.meta.word, 'playback') : undefined;
    await this.praise;
    this.emit(coins ? { type: 'win', coins } : { type: 'giveUp' });
  }

  private log(event: TrackingEvent): void {
    service(AppAnalytics).logEvent(event, gameProperties(this.game));
  }
}
