import { serviceKey } from '../Registry';

/** Tells when the services of a signed-in player are there and have loaded what they answer at once. */
export interface UserServicesReady {
  /** Resolves for this player only; waits as long as somebody else, or nobody, is signed in. */
  whenReady(playerId: string): Promise<void>;
}
export const UserServicesReady = serviceKey<UserServicesReady>('UserServicesReady');
