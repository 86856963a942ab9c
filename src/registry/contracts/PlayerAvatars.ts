import type { Observable } from 'rxjs';
import { serviceKey } from '../Registry';

/** The addresses of players' pictures. */
export interface PlayerAvatars {
  /**
   * Emits the address of a player's picture and every new one; "" if there is none. Subscribers share one request.
   */
  avatarStream(playerId: string): Observable<string>;
  /** Returns the address of a player's picture if it is known already. */
  cachedAvatarUrl(playerId: string): string | undefined;
}
export const PlayerAvatars = serviceKey<PlayerAvatars>('PlayerAvatars');
