import type { Observable } from 'rxjs';
import type { PlayerRecord } from '../../records/PlayerRecord';
import { serviceKey } from '../Registry';

/** Players with whom the signed-in player could start a game. */
export interface OpponentListService {
  /** Undefined until they are loaded. */
  readonly recommendedPlayers: readonly PlayerRecord[] | undefined;
  /** Emits the current list as soon as it is loaded, even if it is empty, then every change. */
  readonly recommendedPlayerList: Observable<readonly PlayerRecord[]>;
  refreshRecommendedPlayers(): Promise<void>;
}
export const OpponentListService = serviceKey<OpponentListService>('OpponentListService');
