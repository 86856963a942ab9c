import type { Observable } from 'rxjs';
import type { PlayerRecord } from '../../records/PlayerRecord';
import { serviceKey } from '../Registry';

/** The player's friends on Facebook. Both emit again when the player connects the account to Facebook. */
export interface PlayerFriends {
  readonly facebookFriendIds: Observable<readonly string[]>;
  /** The friends who play this game. */
  readonly facebookFriendPlayers: Observable<readonly PlayerRecord[]>;
}
export const PlayerFriends = serviceKey<PlayerFriends>('PlayerFriends');
