import type { Observable } from 'rxjs';
import { serviceKey } from '../Registry';

/** The addresses of players' pictures. */
export interface PlayerAvatars {
  /** The address of a player's picture and every new one, shared by all who look; "" for none. */
  avatarStream(playerId: string): Observable<string>;
  /** The same, as far as it is known already. */
  cachedAvatarUrl(playerId: string): string | undefined;
}
export const PlayerAvatars = serviceKey<PlayerAvatars>('PlayerAvatars');
