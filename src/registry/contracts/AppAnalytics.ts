import type { TrackingEvent } from '../../records/tracking';
import { serviceKey } from '../Registry';

export type EventProperties = Readonly<Record<string, unknown>>;

/** Milestones that are reported to find out which campaign brought a player. */
export type AttributionEvent = 'signUp' | 'login' | 'tutorialComplete' | 'levelUp' | 'firstDrawingSent';

export interface AdRevenue {
  readonly source: string;
  readonly revenue?: number;
  readonly currency: string;
  readonly network?: string;
}

/**
 * Reports events of the game. Nothing here waits, throws or is shown to the player. Early events are saved until they
 * can be sent.
 */
export interface AppAnalytics {
  /**
   * Reports a product event with some data of the signed-in player. `onlyOnce`: once for each start of the app.
   * `onlyIfChanged`: only if the properties differ from those sent last.
   */
  logEvent(
    event: TrackingEvent,
    properties?: EventProperties,
    onlyIfChanged?: boolean,
    onlyOnce?: boolean,
  ): void;
  /** Reports a product event without the player's data. */
  trackProductEvent(name: string, properties?: EventProperties): void;
  /** Assigns all following product events to this player. */
  identify(userId: string): void;
  /** Assigns the events sent so far to this new player, too. */
  alias(userId: string): void;
  logBackendAnalyticsEvent(name: string, parameters?: EventProperties): void;
  trackAttributionEvent(event: AttributionEvent, properties?: EventProperties): void;
  trackAdRevenue(revenue: AdRevenue): void;
  setPushToken(token: string): void;
  reportLevelUp(oldLevel: number, newLevel: number): void;
  logDrawingEvent(event: TrackingEvent, drawingId: string, word: string): void;
  /** Returns the age of the signed-in player's account in whole days. */
  accountAgeDays(): number;
}

export const AppAnalytics = serviceKey<AppAnalytics>('AppAnalytics');
