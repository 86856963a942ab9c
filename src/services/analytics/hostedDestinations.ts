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
  /** Sets properties that are sent with every event. Values that are already set stay. */
  registerOnce(properties: EventProperties): void;
}

/** Sends events to the analytics services for which this build has tokens, and all others to the backend's log. */
export function hostedDestinations(log: EventLog, tokens: AnalyticsTokens): AnalyticsDestinations {
  const own = eventLogDestinations(log);
  const product = tokens.productToken ? startProduct(tokens.productToken) : undefined;
  // Only logged here: sending an event reports the failure, too.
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

/**
 * Browsers have no advertising identifiers, and the service accepts ad revenue only from phones, so revenue goes to
 * the backend's log.
 */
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

/** Returns the known fields under the names that product analytics expect. */
export function attributionProperties(found: EventProperties): EventProperties {
  return Object.fromEntries(
    Object.entries(attributionKeys).flatMap(([field, key]) =>
      found[field] === undefined || found[field] === null ? [] : [[key, found[field]]],
    ),
  );
}
