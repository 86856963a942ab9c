import type { GuessCoachMarks } from '../../guessing/GuessBoard';
import type { GuessEvent, GuessRound } from '../../guessing/GuessRound';
import { TrackingFtueStep } from '../../records/tracking';
import { FtueProgressService, FtueStep } from '../../registry/contracts/FtueProgressService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { logFtueStep } from '../../services/analytics/logFtueStep';
import { Bloc } from '../../state/Bloc';
import type { Release } from '../../state/Disposer';

const handAfter = 2000;
const helpAfter = 2500;
const handStays = 3000;
const nudgeAfter = 8000;

/**
 * Helps players who skipped the practice game with their first guess: a hand, a free first letter, and later a hint
 * at the boosts. Does nothing for all other players.
 */
export class GuessCoach extends Bloc<GuessEvent, GuessCoachMarks> {
  readonly isActive = isGuessCoachDue();
  private isInterrupted = false;
  private hasShown = false;
  private mayNudge = this.isActive;
  private stopNudge: Release | undefined;

  constructor(private readonly round: Pick<GuessRound, 'giveLetter' | 'events' | 'changes'>) {
    super({ hand: false, nudge: false });
    if (!this.isActive) return;
    this.resources.add(round.events.subscribe((event) => this.add(event)));
    this.resources.add(
      round.changes.subscribe(({ type }) => {
        if (type === 'solved') this.reportStep(TrackingFtueStep.guessComplete);
      }),
    );
    this.resources.after(handAfter, () => {
      if (!this.isInterrupted) this.show();
    });
  }

  /** Logs how far a player gets in the first guess. */
  reportStep(step: TrackingFtueStep): void {
    if (this.isActive) logFtueStep(step);
  }

  protected handle(event: GuessEvent): void {
    switch (event.type) {
      case 'GuessPlaceLetterEvent':
        this.emit({ ...this.state, hand: false });
        this.restartNudge();
        break;
      case 'GuessRecallLetterEvent':
      case 'GuessRecallAllEvent':
      case 'GuessShuffleEvent':
        this.restartNudge();
        break;
      case 'GuessBoostEvent':
      case 'GuessNudgeOffEvent':
        this.endNudge();
        break;
      case 'GuessPauseEvent':
        this.isInterrupted = true;
        break;
      case 'GuessResumeEvent':
        this.isInterrupted = false;
        this.show();
    }
  }

  private show(): void {
    if (this.hasShown) return;
    this.hasShown = true;
    this.emit({ ...this.state, hand: true });
    service(FtueProgressService).markFtueStepDone(FtueStep.guessFtue);
    this.resources.after(helpAfter, () => {
      if (this.isInterrupted) {
        this.hasShown = false;
        return;
      }
      if (this.state.hand) this.round.giveLetter(0);
      this.resources.after(handStays, () => {
        this.emit({ ...this.state, hand: false });
        this.restartNudge();
      });
    });
  }

  private restartNudge(): void {
    this.stopNudge?.();
    if (!this.mayNudge) return;
    this.stopNudge = this.resources.after(nudgeAfter, () => this.emit({ ...this.state, nudge: true }));
  }

  private endNudge(): void {
    this.mayNudge = false;
    this.stopNudge?.();
    this.emit({ ...this.state, nudge: false });
  }
}

function isGuessCoachDue(): boolean {
  const { doneSteps } = service(FtueProgressService);
  const isDue = doneSteps.includes(FtueStep.skipFtue) && !doneSteps.includes(FtueStep.guessFtue);
  return isDue && (service(OwnPlayer).currentPlayer.user.stats?.guessing ?? 0) === 0;
}
