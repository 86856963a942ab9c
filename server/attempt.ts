import type { OpenCommit } from './documents/Commits';
import { logFailure } from './storageTrouble';

/**
 * Runs work whose failure must not stop anything else, e.g. because of a full disk. Logs the error and then returns
 * undefined.
 */
export function attempt<Answer>(name: string, work: () => Answer): Answer | undefined {
  try {
    return work();
  } catch (error) {
    logFailure(`${name} failed`, error);
    return undefined;
  }
}

/**
 * Runs a part of a commit whose failure must not stop the rest. Returns false if it has failed. Logs the error only
 * after the commit, since a hosted project repeats the work several times.
 */
export function attemptIn(commit: OpenCommit, name: string, work: () => void): boolean {
  try {
    work();
    return true;
  } catch (error) {
    commit.after(() => logFailure(`${name} failed`, error));
    return false;
  }
}
