import type { Timestamp } from '../../backend/Timestamp';
import { serviceKey } from '../Registry';

/** Tells the others whether the signed-in player is here. */
export interface PlayerPresence {
  setPresence(online: boolean): Promise<void>;
  /** The time by the server's clock, to compare times with that the server has set. */
  serverNow(): Timestamp;
}
export const PlayerPresence = serviceKey<PlayerPresence>('PlayerPresence');
