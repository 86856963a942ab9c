import type { TrackingEvent } from '../../records/tracking';
import { serviceKey } from '../Registry';

export type EventProperties = Readonly<Record<string, unknown>>;

/** Milestones that tell which campaign brought a player. */
export type AttributionEvent = 'signUp' | 'login' | 'tutorialComplete' | 'levelUp' | 'firstDrawingSent';

export interface AdRevenue {
  readonly source: string;
  readonly revenue?: number;
  readonly currency: string;
  readonly network?: string;
}

/**
 * Reports what happens in the game. Nothing here waits, throws or is ever shown to the player;
 * events of the first moments are kept until they can be sent.
 */
export interface AppAnalytics {
  /**
   * A product event, with a snapshot of the signed-in player added.
   * `onlyOnce`: once per run. `onlyIfChanged`: not when the properties are those that were sent last.
   */
  logEvent(
    event: TrackingEvent,
    properties?: EventProperties,
    onlyIfChanged?: boolean,
    onlyOnce?: boolean,
  ): void;
  /** A product event by its bare name, without the player's snapshot. */
  trackProductEvent(name: string, properties?: EventProperties): void;
  /** From now on product events belong to this player. */
  identify(userId: string): void;
  /** What was sent so far belongs to this new player too. */
  alias(userId: string): void;
  logBackendAnalyticsEvent(name: string, parameters?: EventProperties): void;
  trackAttributionEvent(event: AttributionEvent, properties?: EventProperties): void;
  trackAdRevenue(revenue: AdRevenue): void;
  setPushToken(token: string): void;
  /** Resolves when the player has been asked, whatever the answer, or need not be. */
  requestTrackingAuthorization(): Promise<void>;
  reportLevelUp(oldLevel: number, newLevel: number): void;
  logDrawingEvent(event: TrackingEvent, drawingId: string, word: string): void;
  logSpotlightView(drawingId: string, word: string): void;
  /** Whole days since the signed-in player's account was made. */
  accountAgeDays(): number;
}

export const AppAnalytics = serviceKey<AppAnalytics>('AppAnalytics');
