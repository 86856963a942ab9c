import type { OpenCommit } from './documents/Commits';

/** For work that nobody waits for: when it fails, on a full disk for example, everything else goes on. */
export function attempt(name: string, work: () => void): void {
  try {
    work();
  } catch (error) {
    console.error(`${name} failed`, error);
  }
}

/** The same for a part of a commit, which a hosted project begins several times: what fails the last time is told. */
export function attemptIn(commit: OpenCommit, name: string, work: () => void): void {
  try {
    work();
  } catch (error) {
    commit.after(() => console.error(`${name} failed`, error));
  }
}
