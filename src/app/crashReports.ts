import type { EventLog } from '../backend/Backend';

const maxReports = 20;

/** Writes uncaught errors to the backend's log as fatal, up to a limit, since an error in a loop would flood it. */
export function reportCrashes(eventLog: EventLog): void {
  let written = 0;
  const record = (error: unknown) => {
    if (written++ >= maxReports) return;
    const { message, stack } = error instanceof Error ? error : new Error(String(error));
    eventLog.write('crash', 'error', { fatal: true, message, stack });
  };
  window.addEventListener('error', ({ error, message }) => record(error ?? message));
  window.addEventListener('unhandledrejection', ({ reason }) => record(reason));
}
