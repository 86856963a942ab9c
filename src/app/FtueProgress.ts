import { type FtueProgressService, FtueStep } from '../registry/contracts/FtueProgressService';
import type { PreferenceStore } from '../registry/contracts/PreferenceStore';

const startCountKey = '_keySessionCount';
const stepsKey = '_keyFtueSteps';
const knownSteps = new Set<string>(Object.values(FtueStep));

/** Counts app starts and remembers which one-time hints this device has shown. */
export class FtueProgress implements FtueProgressService {
  readonly startedAt = new Date();
  startCount = 0;
  doneSteps: FtueStep[] = [];

  constructor(private readonly preferences: PreferenceStore) {
    const steps = readOr(() => preferences.readStringListPreference(stepsKey), []);
    this.doneSteps = steps.filter((step): step is FtueStep => knownSteps.has(step));
    this.startCount = readOr(() => preferences.prefGetInt(startCountKey), 0);
    this.incrementStartCount();
  }

  incrementStartCount(): void {
    this.startCount += 1;
    void this.preferences.prefSetInt(startCountKey, this.startCount);
  }

  markFtueStepDone(step: FtueStep): void {
    if (this.doneSteps.includes(step)) return;
    this.doneSteps.push(step);
    void this.preferences.setStringListPreference(stepsKey, this.doneSteps);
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
