import type { EventLog } from '../backend/Backend';
import { type AnalyticsDestinations, eventLogDestinations } from '../services/analytics/destinations';

/** Events go to outside services only in a hosted build that has their tokens. */
export async function analyticsDestinations(log: EventLog): Promise<AnalyticsDestinations> {
  if (__HOSTED__) {
    const [{ hostedDestinations }, { readHostedSettings }] = await Promise.all([
      import('../services/analytics/hostedDestinations'),
      import('../backend/hosted/hostedSettings'),
    ]);
    const tokens = readHostedSettings(import.meta.env);
    if (tokens) return hostedDestinations(log, tokens);
  }
  return eventLogDestinations(log);
}
