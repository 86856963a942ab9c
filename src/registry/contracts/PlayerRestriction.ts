import type { Observable } from 'rxjs';
import { serviceKey } from '../Registry';

/** Tells whether the player is restricted. Restricted players get no recommendations. */
export interface PlayerRestriction {
  readonly isRestricted: boolean;
  /** Begins when the player's record is known. */
  readonly restrictions: Observable<boolean>;
}
export const PlayerRestriction = serviceKey<PlayerRestriction>('PlayerRestriction');
