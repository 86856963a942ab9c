import type { PlayerRecord } from '../../records/PlayerRecord';
import { serviceKey } from '../Registry';

/** The player's friends on Facebook. */
export interface PlayerFriends {
  facebookFriendIds(): Promise<readonly string[]>;
  /** Returns the friends who play this game. */
  facebookFriendPlayers(): Promise<readonly PlayerRecord[]>;
}
export const PlayerFriends = serviceKey<PlayerFriends>('PlayerFriends');
