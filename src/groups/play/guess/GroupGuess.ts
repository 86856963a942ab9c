import type { TurnOutcome } from '../../../data/games/TurnOutcome';
import { isDrawing, turnOf } from '../../../data/groups/canvasRules';
import { type GroupGuessResult, type GuessAttempt, groupGuessPoints } from '../../../data/groups/guessRules';
import { actionOf } from '../../../data/progression/actionOf';
import { canPayForBoost, payForBoost } from '../../../guessing/board/payForBoost';
import { GuessRound, type GuessRoundDelegate } from '../../../guessing/GuessRound';
import { guessDraft } from '../../../guessing/guessDraft';
import { type EndedGuess, logGuessGiveup } from '../../../guessing/logGuess';
import { settleGroupGuess } from '../../../guessing/settleGroupGuess';
import type { Boost } from '../../../records/boosts';
import type { GroupDrawing } from '../../../records/DrawingData';
import type { GuessRecord } from '../../../records/GuessRecord';
import type { Group } from '../../../records/groups/Group';
import type { GroupGuessData } from '../../../records/groups/GroupSlot';
import { TrackingEvent } from '../../../records/tracking';
import { AppAnalytics, type EventProperties } from '../../../registry/contracts/AppAnalytics';
import { GroupPlayService } from '../../../registry/contracts/GroupPlayService';
import { InAppNotificationService } from '../../../registry/contracts/InAppNotificationService';
import {
  LevelProgressionService,
  type ProgressResult,
} from '../../../registry/contracts/LevelProgressionService';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import type { RoundBackup } from '../../../rounds/RoundDelegate';
import { wordProperties } from '../../../services/analytics/wordProperties';
import { openGroupHomeScreen } from '../../../services/groups/groupNavigation';
import { groupProperties } from '../../../services/groups/groupProperties';
import { startGroupTurn } from '../../../services/groups/startGroupTurn';
import { MoveBackup } from '../../../turns/MoveBackup';
import { appNavigator } from '../../../ui/navigation/Navigator';
import { CanvasTurn } from '../draw/CanvasTurn';
import { trackLostDrawing } from '../trackCanvases';
import { DrawingOutcomeBloc } from './DrawingOutcomeBloc';
import type { DrawingOutcome } from './drawingOutcome';

export type GroupGuessEnd = GroupGuessWon | GroupGuessMissed;

export interface GroupGuessWon {
  readonly type: 'win';
  /** 0 unless the player was the first to solve it. */
  readonly points: number;
  readonly isFirst: boolean;
  readonly progress?: ProgressResult;
  readonly streak: { readonly before: number; readonly after: number };
  /** Set if the player may draw on the canvas next. Undefined if its last drawing has been guessed. */
  readonly turn?: CanvasTurn;
  /** An outcome that the player hasn't been told about yet. */
  readonly news?: Exclude<DrawingOutcome, 'open'>;
}

export interface GroupGuessMissed {
  readonly type: 'miss';
  /** `beaten` and `usedUp` also apply if the player gave up too late for it to count. */
  readonly why: 'gaveUp' | 'skipped' | 'beaten' | 'usedUp';
  readonly points: number;
  readonly lostStreak: number;
}

/** Other ways in which a round ends than solving or giving up on this board. */
type OtherEnd = 'skipped' | 'usedUp' | 'solvedElsewhere' | 'gaveUpElsewhere';

const nothing: GroupGuessResult = {
  firstGuess: false,
  attemptsUsedUp: false,
  giveUps: 0,
  points: 0,
  streak: 0,
};

/** The player guesses a group member's drawing. */
export class GroupGuess implements GuessRoundDelegate<GroupGuessEnd> {
  readonly draft;
  readonly backup: RoundBackup<GuessRecord>;
  readonly round: GuessRound<GroupGuessEnd>;
  readonly news: DrawingOutcomeBloc;
  readonly canPay = canPayForBoost;
  private otherEnd: OtherEnd | undefined;
  private answer = nothing;
  /** Experience gained by the attempt that counted. Set with the request, since its response may get lost. */
  private progress: ProgressResult | undefined;
  /**
   * The player's number of give-ups when the page opened. Sent again with a repeated request, so that it counts once.
   */
  private giveUpsBefore: number | undefined;
  private racePointsAtEnd: number | undefined;
  private wonTurn: CanvasTurn | undefined;

  constructor(
    group: Group,
    readonly drawing: GroupDrawing,
  ) {
    this.draft = guessDraft(service(OwnPlayer).playerId, group.id, drawing.id);
    this.backup = this.backupRightGuess();
    this.round = new GuessRound(drawing, this);
    this.news = new DrawingOutcomeBloc(group, drawing, (own) => this.onOwnAttempt(own));
  }

  begin(): void {
    const { drawing } = this;
    this.round.start();
    void service(GroupPlayService).startGroupGuess(drawing);
    this.log(TrackingEvent.guessStart, wordProperties(drawing.meta.word));
  }

  /** The player's points in the group's race before this guess. */
  get racePointsBefore(): number {
    return Math.max(0, this.racePointsAtEnd ?? 0);
  }

  get group(): Group {
    return this.news.group;
  }

  get streak(): number {
    return this.group.currentStreak;
  }

  pay(boost: Boost): boolean {
    if (!payForBoost(boost)) return false;
    const { reward: _, ...word } = wordProperties(this.drawing.meta.word);
    this.log(TrackingEvent.powerupUsed, { powerup_type: boost, quantity: 1, ...word });
    return true;
  }

  /** Ends the round for another reason than the player's moves on this board. */
  end(how: OtherEnd): void {
    if (!this.round.canGiveUp) return;
    this.otherEnd = how;
    this.round.add({ type: 'GuessGiveUpEvent' });
  }

  async store(record: GuessRecord): Promise<TurnOutcome> {
    this.draft.remove();
    if (this.racePointsAtEnd === undefined) {
      this.racePointsAtEnd = this.news.racePoints;
      // The celebration comes first; notifications about this guess show after it.
      service(InAppNotificationService).clearPendingBanners();
    }
    const play = service(GroupPlayService);
    if (this.otherEnd === 'skipped') await play.skipGroupGuess(this.drawing);
    const attempt = this.attemptOf(record);
    if (!attempt) return 'stored';
    const answer = await play.submitGroupGuess(this.drawing, attempt, (batch) => {
      const action = actionOf('guess', this.drawing.meta.word);
      this.progress = service(LevelProgressionService).addActionXpIn(batch, action);
    });
    if (answer === 'removed') return 'movedOn';
    if (answer === 'failed') return 'failed';
    this.answer = answer;
    // The race already includes the points from the other phone.
    if (this.otherEnd === 'solvedElsewhere') this.racePointsAtEnd -= answer.points;
    // The player gave up here, but had solved it first on another phone.
    if (answer.firstGuess && !record.result?.guessed) this.otherEnd = 'solvedElsewhere';
    return 'stored';
  }

  settle(record: GuessRecord): GroupGuessEnd | Promise<GroupGuessEnd> {
    const isSolved = this.otherEnd ? this.otherEnd === 'solvedElsewhere' : record.result?.guessed;
    return isSolved ? this.win() : this.miss();
  }

  async goOn(): Promise<void> {
    const { group, wonTurn: turn } = this;
    if (turn?.state.type === 'held') {
      if (await startGroupTurn(group, turn.key.slotId, appNavigator.noteTop(), true)) return;
    }
    // Back to where the drawing was opened, such as the group's chat.
    if (appNavigator.names.length > 1) appNavigator.pop();
    else openGroupHomeScreen(group);
  }

  close(): void {
    service(InAppNotificationService).showPendingBanner();
    this.wonTurn?.close();
    this.news.close();
    this.round.close();
  }

  /** Saves right guesses, so that the player gets the experience even if the game is closed before the response. */
  private backupRightGuess(): RoundBackup<GuessRecord> {
    const { colors: _, ...word } = this.drawing.meta.word;
    const keeper = new MoveBackup<GuessRecord>(() => ({
      type: 'groupGuess',
      drawing: { id: this.drawing.id, groupId: this.drawing.groupId, slotId: this.drawing.slotId },
      guess: { ...this.guessed, word },
    }));
    return {
      save: (record) => {
        if (record.result?.guessed && !this.otherEnd) keeper.save(record);
      },
      remove: () => keeper.remove(),
      sendInBackground: () => keeper.sendInBackground(),
    };
  }

  /** Returns what to send to the group, or undefined if it knows the result already. */
  private attemptOf(record: GuessRecord): GuessAttempt | undefined {
    if (this.otherEnd) return this.otherEnd === 'solvedElsewhere' ? { isSolved: true } : undefined;
    if (record.result?.guessed) return { isSolved: true };
    return { isSolved: false, giveUpsBefore: this.giveUpsBefore ?? 0 };
  }

  private async win(): Promise<GroupGuessWon> {
    const { answer, news, drawing } = this;
    const isFirst = answer.firstGuess;
    const progress = this.otherEnd ? undefined : this.progress;
    if (!this.otherEnd) settleGroupGuess(this.ended(answer.giveUps), progress);
    if (!isFirst) await news.decided();
    const { playerId } = service(OwnPlayer);
    // If the player has left the page, the canvas waits at the group's home.
    if (isFirst && !this.round.closed && isDrawing(news.slot, playerId)) {
      const { groupId, slotId } = drawing;
      const key = { groupId, slotId, turn: turnOf(news.slot) };
      this.wonTurn = new CanvasTurn(this.group, key, () => this.round.add({ type: 'ContinueEvent' }));
    }
    const { outcome, isTold } = news.state;
    const isNews = !isFirst && !isTold && outcome !== 'open';
    // Right guesses on other canvases may have counted at the same moment.
    const streak = isFirst ? Math.max(answer.streak, this.streak) : answer.streak;
    return {
      type: 'win',
      points: answer.points,
      isFirst,
      ...(progress && { progress }),
      streak: { before: Math.max(0, streak - 1), after: streak },
      ...(this.wonTurn && { turn: this.wonTurn }),
      ...(isNews && { news: outcome }),
    };
  }

  private miss(): GroupGuessMissed {
    const { otherEnd, answer, news } = this;
    const common = { type: 'miss', points: 0, lostStreak: news.latestStreak } as const;
    if (otherEnd === 'skipped' || otherEnd === 'usedUp') return { ...common, why: otherEnd };
    // The give-up may have counted without a response of its own: on another phone, or by the first of two requests.
    const isCounted = answer.points > 0 || otherEnd || news.own.giveupCount > (this.giveUpsBefore ?? 0);
    if (!isCounted) return { ...common, why: news.guesses.firstGuess ? 'beaten' : 'usedUp' };
    const points = answer.points || groupGuessPoints(news.guesses, false);
    if (!otherEnd) logGuessGiveup(service(AppAnalytics), this.ended(answer.giveUps), points);
    if (answer.attemptsUsedUp) trackLostDrawing(false, this.group, this.drawing.id, answer.giveUps);
    return { ...common, points, why: answer.attemptsUsedUp ? 'usedUp' : 'gaveUp' };
  }

  /** Ends the round if the player has solved it or given up on another phone. */
  private onOwnAttempt(own: GroupGuessData): void {
    this.giveUpsBefore ??= own.giveupCount;
    if (own.guessed) this.end('solvedElsewhere');
    else if (own.giveupCount > this.giveUpsBefore) this.end('gaveUpElsewhere');
  }

  private get guessed() {
    const { id, currentStreak: streak, maxStreak } = this.group;
    return { place: { group_id: id }, gameType: 'group', streak, maxStreak } as const;
  }

  private ended(attempts: number): EndedGuess {
    return { ...this.guessed, attempts, word: this.drawing.meta.word };
  }

  private log(event: TrackingEvent, about: EventProperties): void {
    service(AppAnalytics).logEvent(event, { ...groupProperties(this.group), ...about });
  }
}
