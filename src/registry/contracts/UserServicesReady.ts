import { serviceKey } from '../Registry';

/** Resolves once the signed-in player's services are there and have loaded what they answer at once. */
export type UserServicesReady = Promise<void>;
export const UserServicesReady = serviceKey<{ readonly ready: UserServicesReady }>('UserServicesReady');
