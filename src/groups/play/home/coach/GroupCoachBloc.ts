import { FtueProgressService } from '../../../../registry/contracts/FtueProgressService';
import { service } from '../../../../registry/services';
import { Bloc } from '../../../../state/Bloc';
import type { Release } from '../../../../state/Disposer';
import { type CoachFacts, type CoachStep, coachSteps, nextCoachStep } from './coachSteps';

interface GroupCoachState {
  /** What is being explained. */
  readonly step?: CoachStep;
}

export type GroupCoachEvent =
  /** Counts how often the player has come here: each time one thing is told. */
  | { readonly type: 'MaySpeakEvent'; readonly visit: number; readonly facts: () => CoachFacts }
  /** Something else wants to be looked at, or not all is known. */
  | { readonly type: 'MustWaitEvent' }
  | { readonly type: 'UnderstoodEvent' };

const greetingTime = 600;
/** Whoever comes back sees the canvases turn to the next one first. */
const returningTime = 1800;

/** Decides what newcomers are told in the home of their first group, and when. */
export class GroupCoachBloc extends Bloc<GroupCoachEvent, GroupCoachState> {
  private toldVisit = -1;
  private cancel: Release = () => {};

  constructor() {
    super({});
  }

  protected handle(event: GroupCoachEvent): void {
    if (event.type === 'UnderstoodEvent') {
      const { step } = this.state;
      if (step) service(FtueProgressService).markFtueStepDone(coachSteps[step]);
      this.emit({});
      return;
    }
    this.cancel();
    if (event.type === 'MustWaitEvent' || event.visit === this.toldVisit) return;
    const { visit, facts } = event;
    this.cancel = this.resources.after(visit === 0 ? greetingTime : returningTime, () => {
      this.toldVisit = visit;
      this.emit({ step: nextCoachStep(facts()) });
    });
  }
}
