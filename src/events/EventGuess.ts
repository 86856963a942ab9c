import { BehaviorSubject, filter } from 'rxjs';
import { extendedMarks, extraTime, type ReachedMilestone, scoreLevelTokens } from '../data/events/eventRules';
import { canPayForBoost, payForBoost } from '../guessing/board/payForBoost';
import { isBoardSolved } from '../guessing/board/TileBoard';
import { GuessRound, type GuessRoundDelegate } from '../guessing/GuessRound';
import { guessDraft } from '../guessing/guessDraft';
import type { Boost } from '../records/boosts';
import type { EventEntry, EventLevel } from '../records/events/EventRecord';
import type { RewardContents } from '../records/RewardContents';
import { TrackingEvent } from '../records/tracking';
import { EventsService, type PreparedLevel } from '../registry/contracts/EventsService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { Disposer } from '../state/Disposer';
import { payWithCoins } from '../ui/coins/payWithCoins';
import { LevelTimer } from './LevelTimer';
import { logLevelEvent } from './logLevelEvent';

/** A panel over the board. The countdown stops while one shows. */
export type LevelCover = 'intro' | 'timeUp' | 'extraTime' | undefined;

export interface LevelResult {
  readonly type: 'guessed';
  readonly previousTokens: number;
  /** Number of boxes that were open before this level. */
  readonly openedBoxes: number;
  readonly tokensEarned: number;
  readonly secondsTaken: number;
  /** Number of completed levels, this one included. */
  readonly levelsCompleted: number;
  readonly milestones: readonly ReachedMilestone[];
  /** Set after the last level. */
  readonly eventReward?: RewardContents;
}

/** Stores a guessed level and opens the next one. */
export interface LevelRun {
  guessed(tokens: number, secondsTaken: number): LevelResult;
  next(): void;
}

const introTime = 2000;
const bannerTime = 3000;
/** Seconds between two saved checkpoints. */
const checkpointInterval = 5;

/** One level of an event: a guess against the clock. */
export class EventGuess implements GuessRoundDelegate<LevelResult> {
  readonly replayOptions = { eventSpeedTable: true };
  readonly praisePerLetter = 300;
  readonly draft;
  readonly round: GuessRound<LevelResult>;
  readonly timer: LevelTimer;
  readonly level: EventLevel;
  readonly canPay = canPayForBoost;
  readonly cover: BehaviorSubject<LevelCover>;
  private readonly resources = new Disposer();
  private extensions: number;
  private readonly covers = new Set<'page' | 'popup'>();

  constructor(
    readonly entry: EventEntry,
    private readonly prepared: PreparedLevel,
    hasIntro: boolean,
    private readonly run: LevelRun,
  ) {
    const { event, progress } = entry;
    this.level = event.data.levels[progress.level]!;
    this.extensions = prepared.isExtended ? 1 : 0;
    this.timer = new LevelTimer(prepared.secondsLeft, () => this.cover.next('timeUp'));
    this.draft = guessDraft(service(OwnPlayer).playerId, event.id, prepared.drawing.id);
    this.round = new GuessRound(prepared.drawing, this);
    const isIntroduced = hasIntro && !this.isTimeUp;
    this.cover = new BehaviorSubject<LevelCover>(isIntroduced ? 'intro' : undefined);
    const { resources, round, timer, cover } = this;
    resources.add(() => timer.close());
    resources.add(() => round.close());
    resources.add(() => cover.complete());
    resources.add(round.stage.watchBoard(() => this.isSolved && timer.pause()));
    resources.add(round.changes.subscribe(() => this.update()));
    resources.add(cover.subscribe(() => this.update()));
    resources.add(
      timer.values
        .pipe(filter(({ seconds, isRunning }) => !isRunning || seconds % checkpointInterval === 0))
        .subscribe(() => this.saveCheckpoint()),
    );
    if (isIntroduced) resources.after(introTime, () => this.begin());
    else this.begin();
  }

  get marks(): readonly number[] {
    return this.extensions > 0 ? extendedMarks(this.level.marks) : this.level.marks;
  }

  /** Pauses the level while another page, another app or a popup covers it. */
  setCovered(by: 'page' | 'popup', isCovered: boolean): void {
    if (isCovered) this.covers.add(by);
    else this.covers.delete(by);
    this.update();
  }

  pay(boost: Boost): boolean {
    if (!payForBoost(boost)) return false;
    const name = boost === 'hint' ? 'bulb' : boost;
    logLevelEvent(TrackingEvent.eventPowerupUsed, this.entry, { powerup_type: name, quantity: 1 });
    return true;
  }

  settle(): LevelResult {
    this.draft.remove();
    const { seconds } = this.timer;
    const given = this.level.timeout + this.extensions * extraTime.seconds;
    return this.run.guessed(scoreLevelTokens(this.marks, seconds), given - seconds);
  }

  goOn(): void {
    this.run.next();
  }

  buyExtraTime(): void {
    if (this.resources.disposed || this.cover.value !== 'timeUp') return;
    if (!payWithCoins(extraTime.price, 'guessRushAddExtraTime')) return;
    this.extensions += 1;
    this.timer.reset(extraTime.seconds);
    this.cover.next('extraTime');
    this.resources.after(bannerTime, () => this.cover.next(undefined));
    logLevelEvent(TrackingEvent.eventTimerExtend, this.entry, { price: extraTime.price });
  }

  close(): void {
    this.timer.pause();
    this.resources.dispose();
  }

  private get isSolved(): boolean {
    return isBoardSolved(this.round.stage.board);
  }

  private get isTimeUp(): boolean {
    return this.timer.seconds === 0;
  }

  private begin(): void {
    const { replayPosition } = this.prepared;
    this.round.start({ startIndex: replayPosition, leadInPause: replayPosition === 0 });
    // The player left after the time was up. Leaving gives no more time.
    this.cover.next(this.isTimeUp ? 'timeUp' : undefined);
  }

  private update(): void {
    const { timer, round } = this;
    if (this.isSolved) return;
    if (this.covers.size > 0 || this.cover.value || round.state.type !== 'start') {
      timer.pause();
      round.add({ type: 'GuessPauseEvent', cover: 'page' });
    } else {
      timer.run();
      round.add({ type: 'GuessResumeEvent', cover: 'page' });
    }
  }

  private saveCheckpoint(): void {
    const { entry, timer, round } = this;
    service(EventsService).saveCheckpoint(entry.event.id, {
      level: entry.progress.level,
      secondsLeft: timer.seconds,
      replayPosition: Math.max(round.replay.position, this.prepared.replayPosition),
      isExtended: this.extensions > 0,
    });
  }
}
