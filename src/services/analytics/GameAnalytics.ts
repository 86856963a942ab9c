import {
  accountAgeDays,
  drawingsMade,
  gamesPlayed,
  guessesMade,
  isEmptyPlayer,
  type PlayerRecord,
} from '../../records/PlayerRecord';
import { TrackingEvent } from '../../records/tracking';
import type {
  AdRevenue,
  AppAnalytics,
  AttributionEvent,
  EventProperties,
} from '../../registry/contracts/AppAnalytics';
import { AuthSessionService } from '../../registry/contracts/AuthSessionService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { hasService, service } from '../../registry/services';
import { settings } from '../../settings';
import type { AnalyticsDestinations, ProductAnalyticsClient } from './destinations';

const levelMilestones = [2, 3, 4, 5, 7, 10];

/** Returns the signed-in player once their record is known. */
function signedInPlayer(): PlayerRecord | undefined {
  if (!hasService(OwnPlayer) || !service(AuthSessionService).currentUser.uid) return undefined;
  const player = service(OwnPlayer).currentPlayer;
  return isEmptyPlayer(player) ? undefined : player;
}

/** Adds data of the player to each event, and sends it to the services that want it. */
export class GameAnalytics implements AppAnalytics {
  /** Properties that were last sent for each event, since the start of the app. */
  private readonly lastProperties = new Map<TrackingEvent, EventProperties>();
  private accountAge: { readonly playerId: string; readonly days: number } | undefined;

  constructor(
    private readonly destinations: AnalyticsDestinations,
    private readonly player: () => PlayerRecord | undefined = signedInPlayer,
  ) {}

  logEvent(event: TrackingEvent, given: EventProperties = {}, onlyIfChanged = false, onlyOnce = false): void {
    quietly(() => {
      const last = this.lastProperties.get(event);
      if (last && (onlyOnce || (onlyIfChanged && sameProperties(last, given)))) return;
      const properties = { ...given, ...(!last && { session_first: true }), ...this.playerProperties() };
      this.lastProperties.set(event, properties);
      this.trackProductEvent(event, properties);
    });
  }

  trackProductEvent(name: string, properties: EventProperties = {}): void {
    this.withProduct((product) => product.track(name, properties));
  }

  identify(userId: string): void {
    this.withProduct((product) => product.identify(userId));
  }

  alias(userId: string): void {
    this.withProduct((product) => product.alias(userId));
  }

  logBackendAnalyticsEvent(name: string, parameters: EventProperties = {}): void {
    quietly(() => this.destinations.backend.logEvent(name, parameters));
  }

  trackAttributionEvent(event: AttributionEvent, properties: EventProperties = {}): void {
    const present = Object.entries(properties).filter(([, value]) => value !== undefined && value !== null);
    const parameters = Object.fromEntries(present.map(([key, value]) => [key, String(value)]));
    quietly(() => this.destinations.attribution.trackEvent(settings.attributionTokens[event], parameters));
  }

  trackAdRevenue(revenue: AdRevenue): void {
    quietly(() => this.destinations.attribution.trackAdRevenue(revenue));
  }

  setPushToken(token: string): void {
    quietly(() => this.destinations.attribution.setPushToken(token));
  }

  reportLevelUp(oldLevel: number, newLevel: number): void {
    const levels = { old_level: oldLevel, new_level: newLevel };
    this.logEvent(TrackingEvent.levelUp, levels);
    if (levelMilestones.includes(newLevel)) this.logBackendAnalyticsEvent(`level_${newLevel}`);
    this.logBackendAnalyticsEvent('level_up', { level: newLevel });
    this.trackAttributionEvent('levelUp', levels);
  }

  logDrawingEvent(event: TrackingEvent, drawingId: string, word: string): void {
    this.logEvent(event, { drawing_id: drawingId, word });
  }

  accountAgeDays(): number {
    const player = this.player();
    if (!player) return 0;
    if (this.accountAge?.playerId !== player.user.id) {
      this.accountAge = { playerId: player.user.id, days: accountAgeDays(player) };
    }
    return this.accountAge.days;
  }

  private playerProperties(): EventProperties {
    const player = this.player();
    if (!player) return {};
    return {
      player_level: player.user.level ?? 0,
      player_drawings: drawingsMade(player),
      player_guesses: guessesMade(player),
      player_games: gamesPlayed(player),
      player_install_day: this.accountAgeDays(),
    };
  }

  private withProduct(send: (product: ProductAnalyticsClient) => void): void {
    this.destinations.product.then(send).catch(report);
  }
}

function sameProperties(one: EventProperties, other: EventProperties): boolean {
  const keys = Object.keys(one);
  return (
    keys.length === Object.keys(other).length &&
    keys.every((key) => Object.hasOwn(other, key) && Object.is(one[key], other[key]))
  );
}

/** Logs errors and never throws, so that failing analytics don't disturb the game. */
function quietly(send: () => void): void {
  try {
    send();
  } catch (error) {
    report(error);
  }
}

function report(error: unknown): void {
  console.warn('Exception tracking event:', error);
}
