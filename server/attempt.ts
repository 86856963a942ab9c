import type { OpenCommit } from './documents/Commits';

/** Runs work whose failure must not stop anything else, e.g. because of a full disk. Logs the error. */
export function attempt(name: string, work: () => void): void {
  try {
    work();
  } catch (error) {
    console.error(`${name} failed`, error);
  }
}

/**
 * Runs a part of a commit whose failure must not stop the rest. Logs the error only after the commit, since a hosted
 * project repeats the work several times.
 */
export function attemptIn(commit: OpenCommit, name: string, work: () => void): void {
  try {
    work();
  } catch (error) {
    commit.after(() => console.error(`${name} failed`, error));
  }
}
