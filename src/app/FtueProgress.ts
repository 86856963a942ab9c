import { type FtueProgressService, FtueStep } from '../registry/contracts/FtueProgressService';
import type { PreferenceStore } from '../registry/contracts/PreferenceStore';

const startCountKey = '_keySessionCount';
const stepsKey = '_keyFtueSteps';
const knownSteps = new Set<string>(Object.values(FtueStep));

/** Counts app starts and stores which one-time hints this device has shown. */
export class FtueProgress implements FtueProgressService {
  startCount = 0;

  constructor(private readonly preferences: PreferenceStore) {
    this.startCount = readOr(() => preferences.prefGetInt(startCountKey), 0);
    this.incrementStartCount();
  }

  /** Read from storage each time, since another tab may have shown a hint. */
  get doneSteps(): readonly FtueStep[] {
    const steps = readOr(() => this.preferences.readStringListPreference(stepsKey), []);
    return steps.filter((step): step is FtueStep => knownSteps.has(step));
  }

  incrementStartCount(): void {
    this.startCount += 1;
    void this.preferences.prefSetInt(startCountKey, this.startCount);
  }

  markFtueStepDone(step: FtueStep): void {
    const { doneSteps } = this;
    if (doneSteps.includes(step)) return;
    void this.preferences.setStringListPreference(stepsKey, [...doneSteps, step]);
  }

  markSpotlightFtueDone(): void {
    this.markFtueStepDone(FtueStep.spotlightFtue);
  }

  get isSpotlightFtuePending(): boolean {
    return !this.doneSteps.includes(FtueStep.spotlightFtue);
  }

  get shouldShowDrawTutorial(): boolean {
    return this.doneSteps.includes(FtueStep.skipFtue) && !this.doneSteps.includes(FtueStep.drawFtue);
  }
}

function readOr<Value>(read: () => Value | undefined, fallback: Value): Value {
  try {
    return read() ?? fallback;
  } catch (error) {
    console.error(error);
    return fallback;
  }
}
