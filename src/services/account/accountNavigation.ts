import type { GameType } from '../../records/GameData';
import { RemoteConfigService } from '../../registry/contracts/RemoteConfigService';
import { service } from '../../registry/services';
import { delayMilliseconds } from '../../state/waits';
import { appNavigator } from '../../ui/navigation/Navigator';

declare module '../../ui/navigation/Navigator' {
  interface Routes {
    '/loading': [];
    '/createPlayer': [];
    '/ftue': [skipEnabled: boolean];
    '/settings': [];
    /** `newest`: how many to begin with, those not seen yet. `added`: how many the player has just put there. */
    '/spotLight': [playerId: string, newest: number, source: GameType, added?: number];
  }
}

/** Then the tutorial opens without the way past it. */
const configTimeout = 3000;

/** The tutorial, in place of everything else. */
export async function openFtue(): Promise<void> {
  const skipEnabled = await Promise.race([
    service(RemoteConfigService).ftueSkipEnabled(),
    delayMilliseconds(configTimeout),
  ]);
  void appNavigator.replaceAll('/ftue', [skipEnabled ?? false]);
}
