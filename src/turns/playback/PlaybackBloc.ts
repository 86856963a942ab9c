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
import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';
import { Round } from '../../rounds/Round';
import type { GoOnContext, RoundDelegate } from '../../rounds/RoundDelegate';
import { gameProperties } from '../../services/games/gameProperties';
import { delayMilliseconds } from '../../state/waits';
import type { WonCoins } from '../../ui/celebration/useCoinPrize';
import { openNextTurn } from '../openNextTurn';
import { earnWordCoins } from '../results/earnWordCoins';

export type PlaybackScreenState =
  /** Announces that there is a guess, and offers to watch it. */
  | { readonly type: 'initial' }
  | { readonly type: 'start' }
  /** The playback has ended or was skipped, and the request that ends the turn is running. */
  | { readonly type: 'ended' };

export type PlaybackResult = { readonly type: 'win'; readonly coins: WonCoins } | { readonly type: 'giveUp' };

export type PlaybackEvent =
  | { readonly type: 'PlaybackStartEvent' }
  | { readonly type: 'PlaybackSkipEvent' }
  | { readonly type: 'PlaybackFastForwardEvent' }
  | { readonly type: 'PlaybackPauseEvent' }
  | { readonly type: 'PlaybackResumeEvent' };

const praisePerLetter = 300;

/** Shows the artist how the opponent guessed the drawing. After that the game continues. */
export class PlaybackBloc extends Round<PlaybackEvent, PlaybackScreenState, GuessRecord, PlaybackResult> {
  readonly replay: DrawingBoard;
  readonly stage: BoardStage;
  private readonly player: GuessLogPlayer;
  /** True if the player chose to watch the playback. */
  isWatched = false;
  private isOver = false;

  constructor(
    readonly game: GameModel,
    readonly drawing: GameDrawing,
    readonly record: GuessRecord,
  ) {
    super(new PlaybackDelegate(game, drawing), { type: 'initial' });
    this.replay = new DrawingBoard(drawing);
    this.stage = new BoardStage(restoreTileBoard(drawing.meta.word.word, record.tileSet));
    this.player = new GuessLogPlayer(
      record.commands,
      (command) => this.apply(command),
      // An incomplete log ends the playback, too.
      () => this.finish(),
      () => this.replay.remainingReplayTime,
    );
    for (const part of [this.replay, this.stage, this.player]) this.resources.add(() => part.close());
  }

  begin(): void {
    const { game_id, game_type } = gameProperties(this.game);
    service(AppAnalytics).logEvent(TrackingEvent.playbackStart, { game_id, game_type });
  }

  protected take(event: PlaybackEvent): void | Promise<void> {
    const { replay, player } = this;
    switch (event.type) {
      case 'PlaybackStartEvent':
        return this.start();
      case 'PlaybackSkipEvent':
        if (!this.isOver) log(this.game, TrackingEvent.playbackSkip);
        return this.finish();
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
    }
  }

  private start(): void {
    if (this.state.type !== 'initial' || this.isOver) return;
    this.isWatched = true;
    this.emit({ type: 'start' });
    void this.replay.playDrawing();
    this.player.start();
    log(this.game, TrackingEvent.playbackWatch);
  }

  private async apply(command: GuessCommand): Promise<void> {
    if (command.type === 'giveUp') return this.finish();
    if (command.type === 'success') {
      const letters = this.drawing.meta.word.word.length;
      this.praise = this.stage.landed().then(() => delayMilliseconds(praisePerLetter * letters));
      return this.finish();
    }
    this.stage.apply(applyGuessCommand(this.stage.board, command));
  }

  /** Runs once, whether the playback was watched, skipped or cut short. */
  private finish(): void | Promise<void> {
    if (this.isOver) return;
    this.isOver = true;
    this.emit({ type: 'ended' });
    this.player.close();
    this.replay.skipReplayWaits();
    return this.end(this.record);
  }
}

/**
 * Ends the playback turn, so that the game can continue. If the game is closed before that was sent, the player watches
 * the playback again.
 */
class PlaybackDelegate implements RoundDelegate<GuessRecord, PlaybackResult> {
  /** Set when the request is sent, since its response may get lost. */
  private coins: WonCoins | undefined;

  constructor(
    private readonly game: GameModel,
    private readonly drawing: GameDrawing,
  ) {}

  store({ result }: GuessRecord): Promise<TurnOutcome> {
    return service(GamesService).handBackTurn(this.game, (batch) => {
      if (result?.guessed) this.coins = earnWordCoins(batch, this.drawing.meta.word);
    });
  }

  settle(): PlaybackResult {
    log(this.game, TrackingEvent.playbackComplete);
    const { coins } = this;
    if (!coins) return { type: 'giveUp' };
    service(InventoryService).logCoinTransaction('earn', 'playback', coins.won);
    return { type: 'win', coins };
  }

  goOn(context: GoOnContext): Promise<void> {
    return openNextTurn(this.game, context);
  }
}

function log(game: GameModel, event: TrackingEvent): void {
  service(AppAnalytics).logEvent(event, gameProperties(game));
}
