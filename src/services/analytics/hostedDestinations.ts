import type { EventLog } from '../../backend/Backend';
import type { EventProperties } from '../../registry/contracts/AppAnalytics';
import {
  type AnalyticsDestinations,
  type AttributionClient,
  eventLogDestinations,
  type ProductAnalyticsClient,
} from './destinations';

export interface AnalyticsTokens {
  readonly productToken: string;
  readonly attributionToken: string;
  /** "true" sends attribution to the service's sandbox. */
  readonly isAttributionTest: string;
}

interface ProductClient extends ProductAnalyticsClient {
  /** Values that go with every event; the first one counts. */
  registerOnce(properties: EventProperties): void;
}

/** The outside services that this build has tokens for. What it has none for goes to the backend's own log. */
export function hostedDestinations(log: EventLog, tokens: AnalyticsTokens): AnalyticsDestinations {
  const own = eventLogDestinations(log);
  const product = tokens.productToken ? startProduct(tokens.productToken) : undefined;
  // Events that find no product analytics are reported by whoever sends them.
  product?.catch((error) => console.warn('Exception initializing mixpanel:', error));
  return {
    product: product ?? own.product,
    backend: own.backend,
    attribution: tokens.attributionToken
      ? startAttribution(tokens, own.attribution, (found) => {
          product?.then((client) => client.registerOnce(found)).catch(() => {});
        })
      : own.attribution,
  };
}

async function startProduct(token: string): Promise<ProductClient> {
  const { default: mixpanel } = await import('mixpanel-browser/dist/mixpanel-core.cjs.js');
  mixpanel.init(token, { persistence: 'localStorage', opt_out_tracking_by_default: false });
  return {
    track: (name, properties) => mixpanel.track(name, { ...properties }),
    identify: (userId) => mixpanel.identify(userId),
    alias: (userId) => mixpanel.alias(userId),
    registerOnce: (properties) => mixpanel.register_once({ ...properties }),
  };
}

/** Browsers have no advertising identifiers, and the service takes ad revenue only from phones: that stays with us. */
function startAttribution(
  { attributionToken, isAttributionTest }: AnalyticsTokens,
  own: AttributionClient,
  onFound: (properties: EventProperties) => void,
): AttributionClient {
  const isTest = isAttributionTest === 'true';
  const started = import('@adjustcom/adjust-web-sdk').then(({ default: adjust }) => {
    adjust.initSdk({
      appToken: attributionToken,
      environment: isTest ? 'sandbox' : 'production',
      logLevel: isTest ? 'verbose' : 'none',
      attributionCallback: (_event, attribution) => onFound(attributionProperties({ ...attribution })),
    });
    return adjust;
  });
  started.catch((error) => console.warn('Attribution could not be started', error));
  return {
    trackEvent: (eventToken, parameters) => {
      const list = Object.entries(parameters).map(([key, value]) => ({ key, value }));
      started
        .then((adjust) => adjust.trackEvent({ eventToken, callbackParams: list, partnerParams: list }))
        .catch((error) => console.warn('Exception tracking event:', error));
    },
    trackAdRevenue: own.trackAdRevenue,
    setPushToken: () => {},
    requestTrackingAuthorization: async () => {},
    onPause: () => {},
    onResume: () => {},
  };
}

const attributionKeys = {
  tracker_token: 'adjust_tracker_token',
  tracker_name: 'adjust_tracker_name',
  campaign: 'adjust_tracker_campaign',
  network: 'adjust_tracker_network',
  creative: 'adjust_tracker_creative',
  adgroup: 'adjust_tracker_adgroup',
  click_label: 'adjust_tracker_clickLabel',
  adid: 'adjust_tracker_adid',
};

/** Only what the service knows of the player's way here. */
export function attributionProperties(found: EventProperties): EventProperties {
  return Object.fromEntries(
    Object.entries(attributionKeys).flatMap(([field, key]) =>
      found[field] === undefined || found[field] === null ? [] : [[key, found[field]]],
    ),
  );
}
