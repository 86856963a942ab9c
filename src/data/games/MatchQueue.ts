import { type Observable, ReplaySubject } from 'rxjs';
import { nowMillis } from '../../backend/clock';
import { type Documents, serverTime } from '../../backend/Documents';
import { type MatchData, matchDataToJson, newMatchData } from '../../records/MatchData';
import { where } from '../../records/where';
import type { MatchmakingService } from '../../registry/contracts/MatchmakingService';
import { Disposer } from '../../state/Disposer';
import { type Collection, openCollection } from '../openCollection';
import { liveDocument } from '../streams';

/** Requests that are older than a day are ignored. */
const requestLifetimeMinutes = 24 * 60;

/** The player's drawings that wait for a random opponent. */
export class MatchQueue implements MatchmakingService {
  private readonly resources = new Disposer();
  private readonly requests: Collection<'matchmaking'>;
  private readonly lists = new ReplaySubject<readonly MatchData[]>(1);
  private matches: readonly MatchData[] = [];

  readonly openMatchList: Observable<readonly MatchData[]> = this.lists.asObservable();

  constructor(
    private readonly documents: Documents,
    private readonly playerId: string,
  ) {
    this.requests = openCollection(documents, 'matchmaking');
    const mine = [
      where('matchmaking', 'createdBy', '==', playerId),
      where('matchmaking', 'matched', '==', false),
    ];
    this.resources.add(
      this.requests.watchQuery(
        { where: mine },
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

  /** Safe to repeat: a request that is stored already isn't overwritten, as it may have found an opponent. */
  async requestRandomMatch(matchId: string, drawingKey: string, signal?: AbortSignal): Promise<boolean> {
    const path = this.requests.document(matchId);
    const request = newMatchData(matchId, this.playerId, drawingKey);
    try {
      await this.documents.transaction(
        async (transaction) => {
          if ((await transaction.get(path)).exists) return;
          // The backend's time, since the phone may send it days later, when it would already be too old.
          transaction.set(path, { ...matchDataToJson(request), createdAt: serverTime() });
        },
        { signal },
      );
      return true;
    } catch (error) {
      console.error('A match request could not be stored', error);
      return false;
    }
  }

  watchMatch(matchId: string): Observable<MatchData | undefined> {
    return liveDocument(this.requests, matchId);
  }
}

function isOpen(match: MatchData): boolean {
  return Math.trunc((nowMillis() - match.createdAt.toMillis()) / 60_000) <= requestLifetimeMinutes;
}
