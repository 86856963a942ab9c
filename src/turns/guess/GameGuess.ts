import type { GameModel } from '../../data/games/GameModel';
import type { TurnOutcome } from '../../data/games/TurnOutcome';
import { drawingToGuess, isGuessWanted } from '../../data/games/turnRules';
import { canPayForBoost, payForBoost } from '../../guessing/board/payForBoost';
import { GuessRound, type GuessRoundDelegate } from '../../guessing/GuessRound';
import { guessDraft } from '../../guessing/guessDraft';
import { type Boost, boosts } from '../../records/boosts';
import type { GameDrawing } from '../../records/DrawingData';
import type { GuessRecord } from '../../records/GuessRecord';
import { TrackingEvent, TrackingFtueStep } from '../../records/tracking';
import { AppAnalytics, type EventProperties } from '../../registry/contracts/AppAnalytics';
import { service } from '../../registry/services';
import type { GoOnContext } from '../../rounds/RoundDelegate';
import { wordProperties } from '../../services/analytics/wordProperties';
import { gameProperties } from '../../services/games/gameProperties';
import { MoveBackup } from '../MoveBackup';
import { openNextTurn } from '../openNextTurn';
import { type StreakChange, streakChange } from '../results/streakChange';
import { FinishedGuess, type GuessReward } from './FinishedGuess';
import { GuessCoach } from './GuessCoach';

export type GameGuessResult =
  | { readonly type: 'win'; readonly reward: GuessReward; readonly streak: StreakChange }
  | { readonly type: 'giveUp'; readonly streak: StreakChange };

/** The player guesses the opponent's drawing in a game of two. */
export class GameGuess implements GuessRoundDelegate<GameGuessResult> {
  readonly turn;
  readonly draft;
  readonly backup;
  readonly round: GuessRound<GameGuessResult>;
  readonly coach: GuessCoach;
  readonly canPay = canPayForBoost;
  private finished: FinishedGuess | undefined;

  constructor(
    readonly game: GameModel,
    private readonly drawing: GameDrawing,
  ) {
    const { playerId } = game;
    this.turn = {
      dkey: drawingToGuess(game.game, playerId) ?? '',
      pid: playerId,
      gid: game.id,
      cid: game.game?.canvasData[game.opponentId]?.id ?? '',
    };
    this.draft = guessDraft(playerId, game.id, this.turn.dkey);
    const { colors: _, ...word } = drawing.meta.word;
    this.backup = new MoveBackup<GuessRecord>((record) => ({
      type: 'guess',
      gameId: game.id,
      word,
      record,
      isPaidWhenStored: true,
    }));
    this.round = new GuessRound(drawing, this);
    this.coach = new GuessCoach(this.round);
  }

  begin(): void {
    const { drawing } = this;
    this.round.start();
    this.coach.reportStep(TrackingFtueStep.guessStart);
    this.log(TrackingEvent.guessStart, wordProperties(drawing.meta.word));
  }

  get streak(): number {
    return this.game.game?.streak ?? 0;
  }

  /** False once the player has finished this guess on another phone. */
  get isWanted(): boolean {
    const { game, playerId } = this.game;
    return !this.round.canGiveUp || isGuessWanted(game, playerId, this.turn.dkey);
  }

  pay(boost: Boost): boolean {
    if (!payForBoost(boost)) return false;
    this.coach.reportStep(boosts[boost].tracking.firstUse);
    const { reward: _, ...word } = wordProperties(this.drawing.meta.word);
    this.log(TrackingEvent.powerupUsed, { powerup_type: boost, quantity: 1, ...word });
    return true;
  }

  store(record: GuessRecord): Promise<TurnOutcome> {
    // From here on `backup` holds the guess. With both copies it would be finished and paid for twice.
    this.draft.remove();
    this.finished ??= new FinishedGuess(this.game, this.drawing.meta.word, record);
    return this.finished.store();
  }

  settle(record: GuessRecord): GameGuessResult {
    const reward = this.finished?.settle();
    const streak = streakChange(record);
    return reward ? { type: 'win', reward, streak } : { type: 'giveUp', streak };
  }

  goOn(context: GoOnContext): Promise<void> {
    return openNextTurn(this.game, context);
  }

  close(): void {
    this.coach.close();
    this.round.close();
  }

  private log(event: TrackingEvent, about: EventProperties): void {
    service(AppAnalytics).logEvent(event, { ...gameProperties(this.game), ...about });
  }
}
