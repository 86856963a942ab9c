import type { GameType } from '../../records/GameData';
import { RemoteConfigService } from '../../registry/contracts/RemoteConfigService';
import { service } from '../../registry/services';
import { appNavigator } from '../../ui/navigation/Navigator';

declare module '../../ui/navigation/Navigator' {
  interface Routes {
    '/loading': [];
    '/createPlayer': [];
    '/ftue': [skipEnabled: boolean];
    '/settings': [];
    /** `unviewed`: how many of the player's drawings the signed-in one has not seen yet. */
    '/spotLight': [playerId: string, unviewed: number | undefined, source: GameType];
  }
}

/** The tutorial, in place of everything else. */
export async function openFtue(): Promise<void> {
  const skipEnabled = await service(RemoteConfigService).ftueSkipEnabled();
  void appNavigator.replaceAll('/ftue', [skipEnabled]);
}
