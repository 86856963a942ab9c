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
