import type { Drawn } from '../drawing/DrawRound';
import type { DrawingData } from '../records/DrawingData';
import { TrackingEvent } from '../records/tracking';
import type { Word } from '../records/Word';
import { AppAnalytics, type EventProperties } from '../registry/contracts/AppAnalytics';
import { service } from '../registry/services';
import { wordProperties } from '../services/analytics/wordProperties';

/** How a drawing was made. `place` is the game or group that it was made for. */
export interface DrawingFacts extends Omit<Drawn, 'drawing'> {
  /** Number of drawings that the player has sent, including this one. */
  readonly drawingNumber: number;
}

export function logDrawingStart(place: EventProperties, word: Word): void {
  service(AppAnalytics).logEvent(TrackingEvent.drawingStart, {
    ...place,
    ...wordProperties(word),
  });
}

/** Returns the logged properties. */
export function logDrawingComplete(
  place: EventProperties,
  { meta }: DrawingData,
  facts: DrawingFacts,
): EventProperties {
  const properties = {
    ...place,
    ...wordProperties(meta.word),
    inspiration_used: facts.inspirationUsed,
    used_colors: facts.usedColors,
    used_colors_count: facts.usedColors.length,
    drawing_time: meta.drawingTime,
    recommended_colors: [...facts.suggestedColors],
    drawingCount: facts.drawingNumber,
  };
  service(AppAnalytics).logEvent(TrackingEvent.drawingComplete, properties);
  return properties;
}

/** For games only: drawings for groups don't count as a first drawing. */
export function logGameDrawingComplete(
  place: EventProperties,
  drawing: DrawingData,
  facts: DrawingFacts,
): void {
  const properties = logDrawingComplete(place, drawing, facts);
  const analytics = service(AppAnalytics);
  analytics.logBackendAnalyticsEvent('drawing_complete');
  if (facts.drawingNumber !== 1) return;
  analytics.trackAttributionEvent('firstDrawingSent', properties);
  analytics.logBackendAnalyticsEvent('first_drawing_sent');
  analytics.logEvent(TrackingEvent.firstDrawingSent, properties);
}
