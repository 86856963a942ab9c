import type { Observable } from 'rxjs';
import type { PlayerRecord } from '../../records/PlayerRecord';
import { serviceKey } from '../Registry';

/** Every player whom the game has met. "No player" is the empty record. */
export interface Players {
  fetchPlayer(playerId: string): Promise<PlayerRecord>;
  cachedPlayer(playerId: string): PlayerRecord;
  cachePlayers(players: readonly PlayerRecord[]): void;
  /** A player's record and every change of it, shared by all who look. */
  playerStream(playerId: string): Observable<PlayerRecord>;
  /** What to call a player, now and after a change of the name; "Somebody" once their account is deleted. */
  nameStream(playerId: string): Observable<string>;
  playerOnlineStream(playerId: string): Observable<boolean>;
  onlineMemberCountStream(playerIds: readonly string[]): Observable<number>;
}
export const Players = serviceKey<Players>('Players');
