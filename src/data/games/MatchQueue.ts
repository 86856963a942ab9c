import { type Observable, ReplaySubject } from 'rxjs';
import { type MatchData, newMatchData } from '../../records/MatchData';
import type { MatchmakingService } from '../../registry/contracts/MatchmakingService';
import { Disposer } from '../../state/Disposer';
import type { GamesRepository } from './GamesRepository';

/** A wish older than a day is forgotten. */
const longestWaitMinutes = 24 * 60;

export class MatchQueue implements MatchmakingService {
  private readonly resources = new Disposer();
  private readonly lists = new ReplaySubject<readonly MatchData[]>(1);
  private matches: readonly MatchData[] = [];

  readonly openMatchList: Observable<readonly MatchData[]> = this.lists.asObservable();

  constructor(
    private readonly playerId: string,
    private readonly repository: GamesRepository,
  ) {
    this.resources.add(
      repository.watchOpenMatches(
        (matches) => {
          this.matches = matches.filter(isOpen);
          this.lists.next(this.matches);
        },
        (error) => console.error('Match requests cannot be followed', error),
      ),
    );
  }

  get openMatches(): readonly MatchData[] {
    return this.matches;
  }

  close(): void {
    this.resources.dispose();
    this.lists.complete();
  }

  async requestRandomMatch(matchId: string, drawingKey: string, signal?: AbortSignal): Promise<boolean> {
    try {
      await this.repository.createMatchRequest(newMatchData(matchId, this.playerId, drawingKey), { signal });
      return true;
    } catch (error) {
      console.error('A match request could not be stored', error);
      return false;
    }
  }

  watchMatch(matchId: string): Observable<MatchData | undefined> {
    return this.repository.watchMatch(matchId);
  }
}

export function isOpen(match: MatchData): boolean {
  return Math.trunc((Date.now() - match.createdAt.toMillis()) / 60_000) <= longestWaitMinutes;
}
