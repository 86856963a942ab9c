import { takeUntil } from 'rxjs';
import type { GameDrawing } from '../records/DrawingData';
import { TrackingEvent } from '../records/tracking';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { AppLoadingService, type LoadingStageUpdate } from '../registry/contracts/AppLoadingService';
import { FtueProgressService, FtueStep } from '../registry/contracts/FtueProgressService';
import { service } from '../registry/services';
import { troubleText } from '../services/account/troubleText';
import { currentFtueVariant } from '../services/analytics/logFtueStep';
import { goHome, HomeTab } from '../services/home/homeNavigation';
import { Bloc } from '../state/Bloc';
import { loadOnce } from '../state/loadOnce';
import { appNavigator } from '../ui/navigation/Navigator';
import { showToast } from '../ui/overlays/toasts';
import { ftueConfig, loadPracticeDrawings } from './practiceDrawings';

export type FtueState =
  | { readonly type: 'initial' }
  /** The player has tapped a button, but the profile or the practice game is still loading. */
  | { readonly type: 'loadingText'; readonly text: string }
  | { readonly type: 'configurationReady'; readonly drawings: readonly GameDrawing[] };

export type FtueEvent =
  /** Sent by the PLAY button. */
  { readonly type: 'FtueStartEvent' } | { readonly type: 'FtueSkipEvent' };

const loadingTexts = [
  'Setting up canvas ...',
  'Preparing palette ...',
  'Refilling colors ...',
  'Loading Games ...',
];
/** Milliseconds. A loading message that shows for less than this only flickers. */
const loadingMessageDelay = 150;

/** Leads from the tutorial's first page into the practice game, or home if the player skips it. */
export class FtueBloc extends Bloc<FtueEvent, FtueState> {
  /** Loaded when the page opens, so that PLAY rarely has to wait. */
  private readonly loadDrawings = loadOnce(() => loadPracticeDrawings(ftueConfig.tutorialDrawings));
  private isHandling = false;
  private leaving: Promise<void> | undefined;

  constructor() {
    super({ type: 'initial' });
    this.loadDrawings().catch(() => {});
  }

  /** Opens another page, without a tap, if this player isn't new or can't play. Called when this page is visible. */
  async followOutcome(): Promise<void> {
    await this.openOtherPage(await service(AppLoadingService).outcome());
  }

  protected async handle(event: FtueEvent): Promise<void> {
    if (this.isHandling) return;
    this.isHandling = true;
    try {
      await (event.type === 'FtueStartEvent' ? this.start() : this.skip());
    } finally {
      this.isHandling = false;
    }
  }

  private async start(): Promise<void> {
    if (!(await this.isNewPlayer())) return;
    const stopTelling = this.resources.after(loadingMessageDelay, () =>
      this.emit({ type: 'loadingText', text: 'Loading ...' }),
    );
    try {
      // The early request may have failed, so try once more.
      const drawings = await this.loadDrawings().catch(() => this.loadDrawings());
      stopTelling();
      if (!drawings.length) return goHome();
      this.emit({ type: 'configurationReady', drawings });
    } catch (error) {
      stopTelling();
      this.emit({ type: 'initial' });
      if (this.closed) return;
      console.error('The practice game cannot be loaded', error);
      showToast('The practice game could not be loaded. Tap PLAY again');
    }
  }

  private async skip(): Promise<void> {
    service(AppAnalytics).logEvent(TrackingEvent.ftueSkip, { ftueVariant: currentFtueVariant() });
    if (!(await this.isNewPlayer())) return;
    service(FtueProgressService).markFtueStepDone(FtueStep.skipFtue);
    void appNavigator.replaceAll('homeAfterFtueSkip', [HomeTab.games]);
  }

  /**
   * This page may open while the profile is still being checked. Waits for the result, since the player may not be
   * new or may be banned.
   */
  private async isNewPlayer(): Promise<boolean> {
    const loading = service(AppLoadingService);
    const outcome = loading.outcome();
    const stopTelling = this.resources.after(loadingMessageDelay, () => this.showProgress(loading, outcome));
    const update = await outcome;
    stopTelling();
    await this.openOtherPage(update);
    return !this.closed && update.stage === 'ftue';
  }

  private openOtherPage(update: LoadingStageUpdate): Promise<void> {
    if (this.closed || update.stage === 'ftue') return Promise.resolve();
    this.emit({ type: 'initial' });
    this.leaving ??= service(AppLoadingService)
      .openOutcome(update)
      .catch((error) => {
        console.error('The next screen cannot be opened', error);
        this.leaving = undefined;
      });
    return this.leaving;
  }

  private showProgress({ stages }: AppLoadingService, outcome: Promise<unknown>): void {
    let reached = 0;
    const telling = stages.pipe(takeUntil(outcome)).subscribe((update) => {
      const text = loadingTexts[Math.min(reached, loadingTexts.length - 1)]!;
      const trouble = troubleText(update);
      if (!trouble) reached += 1;
      this.emit({ type: 'loadingText', text: trouble ?? text });
    });
    this.resources.add(telling);
  }
}
