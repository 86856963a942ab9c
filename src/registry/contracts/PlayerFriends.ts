import type { PlayerRecord } from '../../records/PlayerRecord';
import { serviceKey } from '../Registry';

/** The friends whom the player has elsewhere. */
export interface PlayerFriends {
  facebookFriendIds(): Promise<readonly string[]>;
  /** Those of them who play. */
  facebookFriendPlayers(): Promise<readonly PlayerRecord[]>;
}
export const PlayerFriends = serviceKey<PlayerFriends>('PlayerFriends');
