import type { EventLog } from '../../backend/Backend';
import type { AdRevenue, EventProperties } from '../../registry/contracts/AppAnalytics';

/** Named events with properties, and whom they belong to. */
export interface ProductAnalyticsClient {
  track(name: string, properties: EventProperties): void;
  identify(userId: string): void;
  alias(userId: string): void;
}

/** The few milestones that the backend counts itself. */
export interface BackendAnalyticsClient {
  logEvent(name: string, parameters: EventProperties): void;
}

/** Which campaign brought a player, and what players are worth to it. */
export interface AttributionClient {
  /** Parameters are texts. */
  trackEvent(token: string, parameters: Readonly<Record<string, string>>): void;
  trackAdRevenue(revenue: AdRevenue): void;
  setPushToken(token: string): void;
  requestTrackingAuthorization(): Promise<void>;
  /** The app goes to the background, or comes back: visits are counted so. */
  onPause(): void;
  onResume(): void;
}

export interface AnalyticsDestinations {
  /** Takes its time to start; events wait for it in order. */
  readonly product: Promise<ProductAnalyticsClient>;
  readonly backend: BackendAnalyticsClient;
  readonly attribution: AttributionClient;
}

/** Writes everything to the backend's event log, where a person can read along. */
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
      // The token itself is nobody's business.
      setPushToken: () => log.write('attribution', 'push_token_set'),
      requestTrackingAuthorization: async () => {},
      onPause: () => log.write('attribution', 'pause'),
      onResume: () => log.write('attribution', 'resume'),
    },
  };
}
