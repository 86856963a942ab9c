import type { Observable } from 'rxjs';
import { serviceKey } from '../Registry';

/** A restricted player gets no recommendations. */
export interface PlayerRestriction {
  readonly isRestricted: boolean;
  readonly restrictions: Observable<boolean>;
}
export const PlayerRestriction = serviceKey<PlayerRestriction>('PlayerRestriction');
