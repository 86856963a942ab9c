import { takeUntil } from 'rxjs';
import type { GameDrawing } from '../records/DrawingData';
import { TrackingEvent } from '../records/tracking';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { AppLoadingService } from '../registry/contracts/AppLoadingService';
import { FtueProgressService, FtueStep } from '../registry/contracts/FtueProgressService';
import { service } from '../registry/services';
import { currentFtueVariant } from '../services/analytics/logFtueStep';
import { goHome, HomeTab } from '../services/games/gameNavigation';
import { Bloc } from '../state/Bloc';
import { appNavigator } from '../ui/navigation/Navigator';
import { ftueConfig, loadPracticeDrawings } from './practiceDrawings';

export type FtueState =
  | { readonly type: 'initial' }
  /** The player wants to go on, but the game doesn't know yet who it is. */
  | { readonly type: 'loadingText'; readonly text: string }
  | { readonly type: 'configurationReady'; readonly drawings: readonly GameDrawing[] };

export type FtueEvent =
  /** PLAY. */
  { readonly type: 'FtueStartEvent' } | { readonly type: 'FtueSkipEvent' };

const loadingTexts = [
  'Setting up canvas ...',
  'Preparing palette ...',
  'Refilling colors ...',
  'Loading Games ...',
];
/** A quicker answer needs no words. */
const quietWait = 150;

/** The way from the first page into the practice game, or past it. */
export class FtueBloc extends Bloc<FtueEvent, FtueState> {
  private readonly drawings = loadPracticeDrawings(ftueConfig.tutorialDrawings).catch((error) => {
    console.error('The practice game cannot be loaded', error);
    return [];
  });

  private isLeaving = false;

  constructor() {
    super({ type: 'initial' });
  }

  protected async handle(event: FtueEvent): Promise<void> {
    if (this.isLeaving) return;
    this.isLeaving = true;
    try {
      await (event.type === 'FtueStartEvent' ? this.start() : this.skip());
    } finally {
      this.isLeaving = false;
    }
  }

  private async start(): Promise<void> {
    if (!(await this.isNewPlayer())) return;
    const drawings = await this.drawings;
    if (this.closed) return;
    if (drawings.length > 0) this.emit({ type: 'configurationReady', drawings });
    else goHome();
  }

  private async skip(): Promise<void> {
    service(AppAnalytics).logEvent(TrackingEvent.ftueSkip, { ftueVariant: currentFtueVariant() });
    if (!(await this.isNewPlayer())) return;
    service(FtueProgressService).markFtueStepDone(FtueStep.skipFtue);
    void appNavigator.replaceAll('homeAfterFtueSkip', [HomeTab.games]);
  }

  /**
   * This page may open while the profile is still being checked, and nobody gets past that check.
   * Players who turn out to belong elsewhere are taken there.
   */
  private async isNewPlayer(): Promise<boolean> {
    const loading = service(AppLoadingService);
    const outcome = loading.outcome();
    const stopTelling = this.resources.after(quietWait, () => this.tellProgress(loading, outcome));
    const update = await outcome;
    stopTelling();
    if (this.closed) return false;
    if (update.stage === 'ftue') return true;
    this.emit({ type: 'initial' });
    await loading.openOutcome(update);
    return false;
  }

  private tellProgress({ stages }: AppLoadingService, outcome: Promise<unknown>): void {
    let reached = 0;
    const telling = stages.pipe(takeUntil(outcome)).subscribe(({ retrying }) => {
      const text = loadingTexts[Math.min(reached, loadingTexts.length - 1)]!;
      if (!retrying) reached += 1;
      this.emit({ type: 'loadingText', text: retrying ? "Can't reach the game. Trying again ..." : text });
    });
    this.resources.add(telling);
  }
}
