import type { GameModel } from '../../data/games/GameModel';
import type { Drawn } from '../../drawing/DrawRound';
import type { GameDrawing } from '../../records/DrawingData';
import { TrackingEvent } from '../../records/tracking';
import type { Word } from '../../records/Word';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { service } from '../../registry/services';
import { gameProperties } from '../../services/games/gameNavigation';
import { wordProperties } from '../../words/choice/wordProperties';

/** How a drawing was made. */
export interface DrawingFacts extends Omit<Drawn, 'drawing'> {
  /** Of all that the player has sent, this one included. */
  readonly drawingNumber: number;
}

export function logDrawingStart(game: GameModel, word: Word): void {
  service(AppAnalytics).logEvent(TrackingEvent.drawingStart, {
    ...gameProperties(game),
    ...wordProperties(word),
  });
}

export function logDrawingComplete(game: GameModel, { meta }: GameDrawing, facts: DrawingFacts): void {
  const analytics = service(AppAnalytics);
  const properties = {
    ...gameProperties(game),
    ...(game.game ? {} : { game_type: 'random' }),
    ...wordProperties(meta.word),
    inspiration_used: facts.inspirationUsed,
    used_colors: facts.usedColors,
    used_colors_count: facts.usedColors.length,
    drawing_time: meta.drawingTime,
    recommended_colors: [...facts.suggestedColors],
    drawingCount: facts.drawingNumber,
  };
  analytics.logEvent(TrackingEvent.drawingComplete, properties);
  analytics.logBackendAnalyticsEvent('drawing_complete');
  if (facts.drawingNumber !== 1) return;
  analytics.trackAttributionEvent('firstDrawingSent', properties);
  analytics.logBackendAnalyticsEvent('first_drawing_sent');
  analytics.logEvent(TrackingEvent.firstDrawingSent, properties);
}
