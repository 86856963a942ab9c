import type { Observable } from 'rxjs';
import type { MatchData } from '../../records/MatchData';
import { serviceKey } from '../Registry';

/** The signed-in player's requests for a random opponent. */
export interface MatchmakingService {
  /** Unmatched requests of the last 24 hours. */
  readonly openMatches: readonly MatchData[];
  /** Emits the open requests as soon as they are known, then every change. */
  readonly openMatchList: Observable<readonly MatchData[]>;
  /**
   * Stores a request with its drawing, which must be stored before. Returns false if that failed; then call it again.
   * The signal cancels it.
   */
  requestRandomMatch(matchId: string, drawingKey: string, signal?: AbortSignal): Promise<boolean>;
  /** Emits the request and every change; undefined while there is none with this id. */
  watchMatch(matchId: string): Observable<MatchData | undefined>;
}
export const MatchmakingService = serviceKey<MatchmakingService>('MatchmakingService');
