import { FtueProgressService } from '../../../../registry/contracts/FtueProgressService';
import { service } from '../../../../registry/services';
import { Bloc } from '../../../../state/Bloc';
import type { Release } from '../../../../state/Disposer';
import { type CoachFacts, type CoachStep, coachSteps, nextCoachStep } from './coachSteps';

interface GroupCoachState {
  /** The step that is being shown. */
  readonly step?: CoachStep;
}

export type GroupCoachEvent =
  /** Sent when a step may show. `visit` counts the visits to this page; each one shows one step. */
  | { readonly type: 'MaySpeakEvent'; readonly visit: number; readonly facts: () => CoachFacts }
  /** Sent while other news are showing or data is still loading. */
  | { readonly type: 'MustWaitEvent' }
  | { readonly type: 'UnderstoodEvent' };

const greetingTime = 600;
/** Milliseconds. After a return the row of canvases scrolls to the next one first. */
const returningTime = 1800;
/** Milliseconds for which a newcomer looks at a canvas that somebody else is drawing on. */
const waitingTime = 5000;
/** These steps show again if the player leaves the page without a tap on them. The others show once. */
const untilUnderstood: ReadonlySet<CoachStep> = new Set<CoachStep>(['lobby', 'canvas']);

/** Decides which step new players see at a group's home, and when. */
export class GroupCoachBloc extends Bloc<GroupCoachEvent, GroupCoachState> {
  private toldVisit = -1;
  private cancel: Release = () => {};
  private facts: (() => CoachFacts) | undefined;

  constructor() {
    super({});
  }

  protected handle(event: GroupCoachEvent): void {
    switch (event.type) {
      case 'UnderstoodEvent':
        this.hush();
        break;
      case 'MustWaitEvent':
        this.cancel();
        break;
      case 'MaySpeakEvent':
        this.prepare(event);
    }
  }

  private prepare({ visit, facts }: Extract<GroupCoachEvent, { readonly type: 'MaySpeakEvent' }>): void {
    if (visit === this.toldVisit) return;
    this.cancel();
    this.facts = facts;
    this.cancel = this.resources.after(visit === 0 ? greetingTime : returningTime, () => {
      this.toldVisit = visit;
      this.speak(facts());
    });
  }

  private speak(facts: CoachFacts): void {
    const step = nextCoachStep(facts);
    if (step && !untilUnderstood.has(step)) service(FtueProgressService).markFtueStepDone(coachSteps[step]);
    this.emit({ step });
  }

  private hush(): void {
    const { step } = this.state;
    if (step) service(FtueProgressService).markFtueStepDone(coachSteps[step]);
    this.emit({});
    // Newcomers who find nothing to play learn in the same visit that there are more canvases.
    const { facts } = this;
    if (step !== 'lobby' || !facts?.().mustWait) return;
    this.cancel = this.resources.after(waitingTime, () => facts().mustWait && this.speak(facts()));
  }
}
