import type { EventLog } from '../../backend/Backend';
import type { AdRevenue, EventProperties } from '../../registry/contracts/AppAnalytics';

/** Receives named events with properties, assigned to a user. */
export interface ProductAnalyticsClient {
  track(name: string, properties: EventProperties): void;
  identify(userId: string): void;
  alias(userId: string): void;
}

/** Receives the few milestones that the backend counts itself. */
export interface BackendAnalyticsClient {
  logEvent(name: string, parameters: EventProperties): void;
}

/** Measures which campaigns bring players, and how much revenue these players bring. */
export interface AttributionClient {
  trackEvent(token: string, parameters: Readonly<Record<string, string>>): void;
  trackAdRevenue(revenue: AdRevenue): void;
  setPushToken(token: string): void;
  /** Called when the app goes to the background and when it returns. Visits are counted by these calls. */
  onPause(): void;
  onResume(): void;
}

export interface AnalyticsDestinations {
  /** A promise, since it takes a while to start. Events wait for it in order. */
  readonly product: Promise<ProductAnalyticsClient>;
  readonly backend: BackendAnalyticsClient;
  readonly attribution: AttributionClient;
}

/** Writes all events to the backend's event log, where developers can read them. */
export function eventLogDestinations(log: EventLog): AnalyticsDestinations {
  return {
    product: Promise.resolve({
      track: (name, properties) => log.write('product', name, properties),
      identify: (userId) => log.write('product', 'identify', { userId }),
      alias: (userId) => log.write('product', 'alias', { userId }),
    }),
    backend: {
      logEvent: (name, parameters) => log.write('backend', name, parameters),
    },
    attribution: {
      trackEvent: (token, parameters) => log.write('attribution', token, parameters),
      trackAdRevenue: (revenue) => log.write('attribution', 'ad_revenue', { ...revenue }),
      // The token itself stays out of the log.
      setPushToken: () => log.write('attribution', 'push_token_set'),
      onPause: () => log.write('attribution', 'pause'),
      onResume: () => log.write('attribution', 'resume'),
    },
  };
}
