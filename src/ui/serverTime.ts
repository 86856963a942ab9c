import { PlayerPresence } from '../registry/contracts/PlayerPresence';
import { service } from '../registry/services';

/** Milliseconds since 1970, whatever the phone's clock says. */
export const serverTime = (): number => service(PlayerPresence).serverNow().toMillis();
