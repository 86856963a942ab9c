import type { GameType } from '../../records/GameData';
import { RemoteConfigService } from '../../registry/contracts/RemoteConfigService';
import { service } from '../../registry/services';
import { inTime } from '../../state/waits';
import { appNavigator } from '../../ui/navigation/Navigator';

declare module '../../ui/navigation/Navigator' {
  interface Routes {
    '/loading': [];
    '/createPlayer': [];
    '/ftue': [skipEnabled: boolean];
    '/settings': [];
    /**
     * `newest`: number of newest drawings to start with, those not seen yet. `added`: number that the player has just
     * added.
     */
    '/spotLight': [playerId: string, newest: number, source: GameType, added?: number];
  }
}

/** If the configuration takes longer than this, the tutorial opens without its Skip button. */
const configTimeout = 3000;

/** Opens the tutorial and closes all other pages. */
export async function openFtue(): Promise<void> {
  const skipEnabled = await inTime(configTimeout, service(RemoteConfigService).ftueSkipEnabled());
  void appNavigator.replaceAll('/ftue', [skipEnabled ?? false]);
}
