import { DrawingBoard, type PlayOptions, type ReplayOptions } from '../drawing/DrawingBoard';
import type { Boost } from '../records/boosts';
import type { DrawingData } from '../records/DrawingData';
import type { GuessRecord, GuessTurn } from '../records/GuessRecord';
import { Round, type RoundEvent } from '../rounds/Round';
import type { RoundDelegate, RoundResult } from '../rounds/RoundDelegate';
import { delayMilliseconds } from '../state/waits';
import { boostEffects } from './board/boostEffects';
import { type GuessDraft, GuessPlay } from './GuessPlay';

/** Pays for a guess, stores it and decides what follows. See `RoundDelegate` for how to add another one. */
export interface GuessRoundDelegate<Result extends RoundResult = RoundResult>
  extends RoundDelegate<GuessRecord, Result> {
  /** Says who guesses which drawing. Needed only if the guess is recorded for the artist. */
  readonly turn?: Omit<GuessTurn, 'tileSet' | 'word'>;
  /** Set if a guess can be continued after the game was closed. */
  readonly draft?: GuessDraft;
  /** The current streak: a right guess extends it, giving up may end it. */
  readonly streak?: number;
  /** Set if the drawing is replayed differently than in games of two. */
  readonly replayOptions?: ReplayOptions;
  /** Milliseconds per letter between the right guess and the result screen, if not the default. */
  readonly praisePerLetter?: number;
  /** Called before the player chooses a slot. The boost is paid for afterwards, so cancelling costs nothing. */
  readonly canPay?: (boost: Boost) => boolean;
  /** Pays for a boost when it is used. Returns false if the player can't pay. */
  pay(boost: Boost): boolean;
}

export type GuessRoundState =
  | { readonly type: 'start' }
  /** The player chooses the slot for a boost. */
  | { readonly type: 'chooseSlot'; readonly boost: Boost }
  /** The word is right and its letters are being celebrated. */
  | { readonly type: 'solved' };

/** Something that covers the round. It goes on once none of them does any more. */
type Cover = 'page' | 'question' | 'news';

type ChooseSlot = Extract<GuessRoundState, { readonly type: 'chooseSlot' }>;

export type GuessEvent =
  | { readonly type: 'GuessPlaceLetterEvent'; readonly index: number }
  | { readonly type: 'GuessRecallLetterEvent'; readonly slot: number }
  | { readonly type: 'GuessSwapTilesEvent'; readonly from: number; readonly to: number }
  | { readonly type: 'GuessRecallAllEvent' }
  | { readonly type: 'GuessShuffleEvent' }
  | { readonly type: 'GuessBoostEvent'; readonly boost: Boost }
  /** Without a slot the boost stays unused. */
  | { readonly type: 'GuessBoostSlotEvent'; readonly slot: number | undefined }
  | { readonly type: 'GuessFastForwardEvent' }
  | { readonly type: 'GuessPauseEvent' | 'GuessResumeEvent'; readonly cover: Cover }
  | { readonly type: 'GuessNudgeOffEvent' }
  | { readonly type: 'GuessGiveUpEvent' };

/** The parts of a round that a screen uses, independent of the result of its delegate. */
export type GuessRoundView = Pick<GuessRound, 'stage' | 'replay' | 'canGiveUp' | 'state' | 'changes' | 'add'>;

/** Milliseconds until the last letter has landed. */
const landingTime = 200;
const praisePerLetter = 400;
const noTurn = { dkey: '', pid: '', gid: '', cid: '' };

/** A player's guess of a drawing, from the empty answer row to the result. */
export class GuessRound<Result extends RoundResult = RoundResult> extends Round<
  GuessEvent,
  GuessRoundState,
  GuessRecord,
  Result
> {
  readonly replay: DrawingBoard;
  private readonly play: GuessPlay;
  private readonly covers = new Set<Cover>();

  constructor(
    readonly drawing: DrawingData,
    protected override readonly delegate: GuessRoundDelegate<Result>,
  ) {
    super(delegate, { type: 'start' });
    this.replay = new DrawingBoard(drawing, delegate.replayOptions);
    const word = drawing.meta.word.word.toUpperCase();
    this.play = new GuessPlay({ ...(delegate.turn ?? noTurn), word }, delegate.draft);
    this.resources.add(() => this.replay.close());
    this.resources.add(() => this.play.close());
  }

  get stage() {
    return this.play.stage;
  }

  get canGiveUp(): boolean {
    return !this.isOver && !this.play.isSolved;
  }

  private get record() {
    return this.play.recorder.record;
  }

  /** True after solving or giving up. No further move, boost or end is accepted. */
  private get isOver(): boolean {
    return this.record.result !== undefined;
  }

  /** Starts the drawing's replay and the log. */
  start(options?: PlayOptions): void {
    void this.replay.playDrawing(options);
    // News may have come up together with the page.
    if (this.covers.size > 0) this.replay.pauseDrawingBoard();
    this.play.start();
    // The game was closed between the last letter and the end of the round.
    if (this.play.isSolved) void this.finish(true);
  }

  /** Reveals a letter for free, for the tutorial. */
  giveLetter(slot: number): void {
    if (!this.isOver) void this.moved(this.play.revealAt(slot));
  }

  protected override handle(event: GuessEvent | RoundEvent): void | Promise<void> {
    if (event.type === 'GuessPauseEvent') this.covers.add(event.cover);
    if (event.type === 'GuessResumeEvent') {
      this.covers.delete(event.cover);
      if (this.covers.size > 0) return;
    }
    return super.handle(event);
  }

  protected take(event: GuessEvent): void | Promise<void> {
    if (this.isOver) return;
    const { play, replay } = this;
    switch (event.type) {
      case 'GuessPlaceLetterEvent':
        return this.moved(play.placeLetter(event.index));
      case 'GuessRecallLetterEvent':
        return this.moved(play.recallLetter(event.slot));
      case 'GuessSwapTilesEvent':
        return this.moved(play.swapTiles(event.from, event.to));
      case 'GuessRecallAllEvent':
        return this.moved(play.recallAll());
      case 'GuessShuffleEvent':
        return this.moved(play.shuffle());
      case 'GuessBoostEvent':
        return this.boost(event.boost);
      case 'GuessBoostSlotEvent':
        return this.boostSlot(event.slot);
      case 'GuessFastForwardEvent':
        play.recorder.creditSkippedReplay(replay.remainingReplayTime);
        return replay.skipReplayWaits();
      case 'GuessPauseEvent':
        play.recorder.pause();
        return replay.pauseDrawingBoard();
      case 'GuessResumeEvent':
        play.recorder.resume();
        return replay.redrawBoard();
      case 'GuessGiveUpEvent':
        return this.finish(false);
    }
  }

  private moved(hasMoved: boolean): void | Promise<void> {
    if (hasMoved && this.play.isSolved) return this.finish(true);
  }

  private boost(boost: Boost): void | Promise<void> {
    if (this.state.type !== 'start' || this.play.isSolved) return;
    if (!boostEffects[boost].asksForSlot) {
      return this.moved(this.play.applyBoost(boost, () => this.delegate.pay(boost)));
    }
    if (this.delegate.canPay?.(boost) ?? true) this.emit({ type: 'chooseSlot', boost });
  }

  private boostSlot(slot: number | undefined): void | Promise<void> {
    if (this.state.type !== 'chooseSlot') return;
    if (slot === undefined) return this.emit({ type: 'start' });
    const { boost } = this.state as ChooseSlot;
    const pay = () => {
      this.emit({ type: 'start' });
      return this.delegate.pay(boost);
    };
    return this.moved(this.play.applyBoost(boost, pay, slot));
  }

  private async finish(guessed: boolean): Promise<void> {
    const { recorder } = this.play;
    recorder.recordMove({ type: guessed ? 'success' : 'giveUp' });
    recorder.setGuessResult(guessed, this.delegate.streak ?? 0);
    if (guessed) {
      await delayMilliseconds(landingTime);
      this.emit({ type: 'solved' });
      this.replay.skipReplayWaits();
      const perLetter = this.delegate.praisePerLetter ?? praisePerLetter;
      this.praise = delayMilliseconds(perLetter * this.record.word.length);
    }
    return this.end(this.record);
  }
}
