import { serviceKey } from '../Registry';

/** Tells the others whether the signed-in player is here. */
export interface PlayerPresence {
  setPresence(online: boolean): Promise<void>;
}
export const PlayerPresence = serviceKey<PlayerPresence>('PlayerPresence');
