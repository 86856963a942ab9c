import { serviceKey } from '../Registry';

/**
 * Tells when a signed-in player's services are registered and have loaded the data that they return without waiting.
 */
export interface UserServicesReady {
  /** Resolves when this player's services are ready. Waits while another player, or none, is signed in. */
  whenReady(playerId: string): Promise<void>;
}
export const UserServicesReady = serviceKey<UserServicesReady>('UserServicesReady');
