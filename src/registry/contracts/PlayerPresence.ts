import { serviceKey } from '../Registry';

/** Shows other players whether the signed-in player is online. */
export interface PlayerPresence {
  setPresence(online: boolean): Promise<void>;
}
export const PlayerPresence = serviceKey<PlayerPresence>('PlayerPresence');
