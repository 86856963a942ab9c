import {
  catchError,
  defer,
  distinctUntilChanged,
  EMPTY,
  map,
  type Observable,
  ReplaySubject,
  startWith,
  switchMap,
  timer,
} from 'rxjs';
import type { Accounts, Functions } from '../../backend/Backend';
import { isNetworkFailure } from '../../backend/BackendError';
import type { PlayerRecord } from '../../records/PlayerRecord';
import type { PlayerFriends } from '../../registry/contracts/PlayerFriends';
import type { Players } from '../../registry/contracts/Players';
import { Disposer } from '../../state/Disposer';
import { PlayerCallables, playerOfEntry } from '../callables/PlayerCallables';

const retryTime = 5000;
const none: readonly string[] = [];

export class FacebookFriends implements PlayerFriends {
  private readonly resources = new Disposer();
  private readonly callables: PlayerCallables;
  private readonly ids = new ReplaySubject<readonly string[]>(1);
  private readonly friends = new ReplaySubject<readonly PlayerRecord[]>(1);

  readonly facebookFriendIds = this.ids.asObservable();
  readonly facebookFriendPlayers: Observable<readonly PlayerRecord[]>;

  constructor(
    functions: Functions,
    private readonly players: Players,
    private readonly accounts: Pick<Accounts, 'users' | 'friendIds'>,
  ) {
    this.callables = new PlayerCallables(functions);
    this.facebookFriendPlayers = this.friends.pipe(
      map((friends) => friends.map(({ user }) => players.cachedPlayer(user.id))),
    );
    const ids = accounts.users.pipe(
      map(({ providerId }) => providerId),
      distinctUntilChanged(),
      switchMap(() => this.loadIds()),
      distinctUntilChanged(),
    );
    this.resources.add(ids.subscribe((found) => this.ids.next(found)));
    const friends = this.ids.pipe(switchMap((found) => this.loadFriends(found)));
    this.resources.add(friends.subscribe((found) => this.friends.next(found)));
  }

  close(): void {
    this.resources.dispose();
  }

  /** After a failure nobody has to wait for them. Without a connection they still come later. */
  private loadIds(): Observable<readonly string[]> {
    return defer(() => this.accounts.friendIds('facebook.com')).pipe(
      catchError((error, again) => {
        console.error('The Facebook friends cannot be read', error);
        const later = isNetworkFailure(error) ? timer(retryTime).pipe(switchMap(() => again)) : EMPTY;
        return later.pipe(startWith(none));
      }),
    );
  }

  private async loadFriends(ids: readonly string[]): Promise<readonly PlayerRecord[]> {
    if (ids.length === 0) return [];
    try {
      const entries = await this.callables.fbFriends(ids);
      const players = entries.filter((entry) => entry.fbId !== undefined).map(playerOfEntry);
      this.players.cachePlayers(players);
      return players;
    } catch (error) {
      console.error('The Facebook friends who play cannot be read', error);
      return [];
    }
  }
}
