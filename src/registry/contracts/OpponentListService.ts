import type { Observable } from 'rxjs';
import type { PlayerRecord } from '../../records/PlayerRecord';
import { serviceKey } from '../Registry';

/** Players whom the signed-in one could start a game with. */
export interface OpponentListService {
  readonly recommendedPlayers: readonly PlayerRecord[];
  /** The latest list first, once there is one. */
  readonly recommendedPlayerList: Observable<readonly PlayerRecord[]>;
  refreshRecommendedPlayers(): Promise<void>;
}
export const OpponentListService = serviceKey<OpponentListService>('OpponentListService');
