import { Timestamp } from '../backend/Timestamp';
import {
  canSkipLevel,
  completeLevel,
  isFinished,
  isLive,
  type LevelOutcome,
  skipLevel,
} from '../data/events/eventRules';
import type { EventEntry } from '../records/events/EventRecord';
import { TrackingEvent } from '../records/tracking';
import { AdService } from '../registry/contracts/AdService';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { EventsService, type PreparedLevel } from '../registry/contracts/EventsService';
import { service } from '../registry/services';
import { Bloc } from '../state/Bloc';
import { delayed, nextPaint } from '../state/waits';
import { showToast } from '../ui/overlays/toasts';
import { EventGuess, type LevelResult, type LevelRun } from './EventGuess';
import { leaveEvent } from './eventNavigation';
import { levelProperties, logLevelEvent } from './logLevelEvent';

export type EventLevelState =
  | { readonly type: 'loading' }
  | { readonly type: 'failed' }
  /** Explains how events of this kind are played. */
  | { readonly type: 'tutorial' }
  | { readonly type: 'level'; readonly guess: EventGuess };

export type EventLevelEvent =
  | { readonly type: 'LoadLevelEvent' }
  | { readonly type: 'StartLevelEvent' }
  | { readonly type: 'NextLevelEvent' }
  | { readonly type: 'SkipLevelEvent' };

/** Levels that are played before the first ad. */
const levelsWithoutAds = 2;
/** Levels that are loaded already open sooner than this, so that no spinner flickers. */
const spinnerDelay = 300;

/** Runs one event, level after level. Starts with the first `LoadLevelEvent`. */
export class EventLevelBloc extends Bloc<EventLevelEvent, EventLevelState> implements LevelRun {
  private prepared: PreparedLevel | undefined;
  private hasShownIntro = false;
  /** True if the last level has opened a reward box. */
  private hasOpenedBox = false;
  private isBusy = false;
  /** True after the backend has refused a result, until the stored progress is read again. */
  private isOutdated = false;

  constructor(private entry: EventEntry) {
    super({ type: 'loading' });
    this.resources.add(() => this.closeLevel());
    this.resources.add(service(EventsService).entries.subscribe(() => this.leavePlayedLevel()));
  }

  protected handle(event: EventLevelEvent): void | Promise<void> {
    switch (event.type) {
      case 'LoadLevelEvent':
        return this.onlyOnce(() => this.load());
      case 'StartLevelEvent':
        return this.start();
      case 'NextLevelEvent':
        return this.onlyOnce(() => this.goOn());
      case 'SkipLevelEvent':
        return this.onlyOnce(() => this.skip());
    }
  }

  next(): void {
    this.add({ type: 'NextLevelEvent' });
  }

  guessed(tokens: number, secondsTaken: number): LevelResult {
    const { entry } = this;
    const { event, progress } = entry;
    const outcome = completeLevel(event, progress, tokens);
    const balance = { token_balance: outcome.progress.token };
    if (progress.level === 1) {
      service(AppAnalytics).logBackendAnalyticsEvent('first_event_level_complete', levelProperties(entry));
    }
    this.hasOpenedBox = outcome.milestones.length > 0;
    void this.store(outcome);
    for (const { index } of outcome.milestones) {
      logLevelEvent(TrackingEvent.eventMilestoneComplete, entry, { milestone: index, ...balance });
    }
    const about = { token_delta: tokens, ...balance, time_taken: secondsTaken };
    logLevelEvent(TrackingEvent.eventLevelComplete, entry, about);
    return {
      type: 'guessed',
      previousTokens: progress.token,
      openedBoxes: progress.milestone,
      tokensEarned: tokens,
      secondsTaken,
      levelsCompleted: outcome.progress.level,
      milestones: outcome.milestones,
      eventReward: outcome.eventReward,
    };
  }

  /** Goes on when the player has finished this level on another phone. It could not be won again. */
  private leavePlayedLevel(): void {
    const { state, entry } = this;
    // While another level loads, this phone itself has ended the one that is still shown.
    if (this.isBusy || state.type !== 'level' || !state.guess.round.canGiveUp) return;
    const stored = service(EventsService).entry(entry.event.id);
    if (!stored || stored.progress.level <= entry.progress.level) return;
    showToast('You played this level on another phone.', { isNews: true });
    this.add({ type: 'LoadLevelEvent' });
  }

  private async load(): Promise<void> {
    // Gives the record time to update after a level was stored here or played on another phone.
    await nextPaint();
    const events = service(EventsService);
    this.entry = events.entry(this.entry.event.id) ?? this.entry;
    this.isOutdated = false;
    if (isFinished(this.entry)) return leaveEvent();
    if (!isLive(this.entry.event, Timestamp.now())) {
      showToast('This event has ended.', { isNews: true });
      return leaveEvent();
    }
    const stopWaiting = delayed(spinnerDelay, () => this.show({ type: 'loading' }));
    try {
      this.prepared = await events.prepareLevel(this.entry);
    } catch (error) {
      console.error('The level could not be fetched', error);
      return this.show({ type: 'failed' });
    } finally {
      stopWaiting();
    }
    if (this.closed) return;
    if (this.prepared.isNew) this.show({ type: 'tutorial' });
    else this.start();
  }

  private start(): void {
    const { prepared, entry } = this;
    if (!prepared) return;
    this.prepared = undefined;
    const guess = new EventGuess(entry, prepared, !this.hasShownIntro, this);
    this.hasShownIntro = true;
    this.show({ type: 'level', guess });
    logLevelEvent(TrackingEvent.eventLevelStart, entry, { token_balance: entry.progress.token });
    service(EventsService).preloadLevels(entry);
    service(AdService).preloadInterstitial('event');
  }

  private async goOn(): Promise<void> {
    const isAfterBox = this.hasOpenedBox;
    this.hasOpenedBox = false;
    if (this.entry.progress.level >= levelsWithoutAds) {
      await service(AdService).showInterstitial('event', isAfterBox);
    }
    if (!this.closed) await this.load();
  }

  private async skip(): Promise<void> {
    const { state } = this;
    const { event, progress } = this.entry;
    if (!canSkipLevel(event, progress)) return;
    // The other thumb may have bought time for this level at the same moment.
    if (state.type !== 'level' || state.guess.cover.value !== 'timeUp') return;
    // Closed first, so that the player can't buy time for this level while the next one loads.
    this.closeLevel();
    const next = skipLevel(progress);
    logLevelEvent(TrackingEvent.eventLevelSkip, this.entry, { token_delta: 1, token_balance: next.token });
    void this.store({ progress: next, milestones: [] });
    await this.goOn();
  }

  private async store(outcome: LevelOutcome): Promise<void> {
    if (await service(EventsService).storeLevel(this.entry, outcome)) return;
    this.isOutdated = true;
    this.loadIfOutdated();
  }

  /** Neither a refused result nor the level after it may stay, since the level isn't won. */
  private loadIfOutdated(): void {
    if (!this.isOutdated || this.isBusy || this.closed) return;
    this.show({ type: 'loading' });
    this.add({ type: 'LoadLevelEvent' });
  }

  /** Closes the level that was shown before. */
  private show(state: EventLevelState): void {
    this.closeLevel();
    this.emit(state);
  }

  private closeLevel(): void {
    if (this.state.type === 'level') this.state.guess.close();
  }

  private async onlyOnce(work: () => Promise<void>): Promise<void> {
    if (this.isBusy) return;
    this.isBusy = true;
    await work().finally(() => {
      this.isBusy = false;
      this.loadIfOutdated();
    });
  }
}
