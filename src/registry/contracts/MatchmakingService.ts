import type { Observable } from 'rxjs';
import type { MatchData } from '../../records/MatchData';
import { serviceKey } from '../Registry';

/** The signed-in player's wishes for a random opponent. */
export interface MatchmakingService {
  /** Wishes of the last 24 hours that still wait. */
  readonly openMatches: readonly MatchData[];
  /** The latest list first; nothing until it is known. */
  readonly openMatchList: Observable<readonly MatchData[]>;
  /**
   * Stores a wish with its drawing, which is stored already. False when that failed; then send it again.
   * The signal takes it back.
   */
  requestRandomMatch(matchId: string, drawingKey: string, signal?: AbortSignal): Promise<boolean>;
  /** The wish as it stands, and every change; undefined while there is none of this id. */
  watchMatch(matchId: string): Observable<MatchData | undefined>;
}
export const MatchmakingService = serviceKey<MatchmakingService>('MatchmakingService');
