import type { Observable } from 'rxjs';
import type { SpotlightItem } from '../../records/SpotlightEntry';
import { serviceKey } from '../Registry';

/** Drawings that players show around for a day. Writes answer soon, and false only when they were refused. */
export interface SpotlightService {
  /** Milliseconds that the viewer shows each drawing. */
  readonly pageDuration: number;
  /** A player's drawings that are in Spotlight now, shared by all who look; an expired one drops out. */
  liveSpotlightEntriesOf(playerId: string): Observable<readonly SpotlightItem[]>;
  /** The same, read once. */
  spotlightItemsFor(playerId: string): Promise<readonly SpotlightItem[]>;
  isInSpotlight(drawingId: string): boolean;
  watchSpotlightEntry(drawingId: string): Observable<SpotlightItem>;
  addToSpotlight(drawings: readonly { readonly id: string; readonly word: string }[]): Promise<boolean>;
  markSpotlightViewed(drawingId: string): Promise<boolean>;
  reactToSpotlight(drawingId: string, emoji: string): Promise<boolean>;
  deleteDrawingFromSpotlight(drawingId: string): Promise<boolean>;
}
export const SpotlightService = serviceKey<SpotlightService>('SpotlightService');
