import type { Observable } from 'rxjs';
import type { SpotlightItem } from '../../records/SpotlightEntry';
import { serviceKey } from '../Registry';

/**
 * Drawings that players show to others for a day. Writes return soon, with false only if the backend refused them.
 */
export interface SpotlightService {
  /** Milliseconds for which each drawing is shown. */
  readonly pageDuration: number;
  /**
   * Emits a player's drawings that are in Spotlight now, and again when one expires. Subscribers share one request.
   */
  liveSpotlightEntriesOf(playerId: string): Observable<readonly SpotlightItem[]>;
  isInSpotlight(drawingId: string): boolean;
  addToSpotlight(drawings: readonly { readonly id: string; readonly word: string }[]): Promise<boolean>;
  markSpotlightViewed(drawingId: string): Promise<boolean>;
  reactToSpotlight(drawingId: string, emoji: string): Promise<boolean>;
  deleteDrawingFromSpotlight(drawingId: string): Promise<boolean>;
}
export const SpotlightService = serviceKey<SpotlightService>('SpotlightService');
