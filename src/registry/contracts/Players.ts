import type { Observable } from 'rxjs';
import type { PlayerRecord } from '../../records/PlayerRecord';
import { serviceKey } from '../Registry';

/** Reads any player's record, and caches it. The empty record stands for "no player". */
export interface Players {
  fetchPlayer(playerId: string): Promise<PlayerRecord>;
  cachedPlayer(playerId: string): PlayerRecord;
  cachePlayers(players: readonly PlayerRecord[]): void;
  /** Emits a player's record and every change. Subscribers share one request. */
  playerStream(playerId: string): Observable<PlayerRecord>;
  /** Emits the name to show for a player, and every change; "Somebody" once their account is deleted. */
  nameStream(playerId: string): Observable<string>;
  playerOnlineStream(playerId: string): Observable<boolean>;
  onlineMemberCountStream(playerIds: readonly string[]): Observable<number>;
}
export const Players = serviceKey<Players>('Players');
