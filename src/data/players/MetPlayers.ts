import {
  catchError,
  combineLatest,
  concatMap,
  distinctUntilChanged,
  firstValueFrom,
  map,
  type Observable,
  of,
  type Subscription,
  tap,
} from 'rxjs';
import {
  emptyPlayerRecord,
  foundPlayerName,
  isEmptyPlayer,
  isPlayerOnline,
  type PlayerRecord,
} from '../../records/PlayerRecord';
import type { UserData } from '../../records/UserData';
import { defaultPresence, presenceNow, type UserPresenceData } from '../../records/UserPresenceData';
import type { Players } from '../../registry/contracts/Players';
import { SharedStreams } from '../streams';
import type { PlayerRepository } from './PlayerRepository';

/**
 * Number of players whose records are kept up to date, the most recently used ones. Others are read again when
 * needed.
 */
const keptFresh = 100;

/** Cache of other players' records, kept up to date while they are in use. */
export class MetPlayers implements Players {
  private readonly cache = new Map<string, PlayerRecord>();
  private readonly fresh = new Map<string, Subscription>();
  private readonly records: SharedStreams<PlayerRecord>;
  private readonly presences: SharedStreams<UserPresenceData>;
  private readonly ownSubscription: Subscription;
  private isClosed = false;

  constructor(
    private readonly repository: PlayerRepository,
    private readonly ownPlayers: Observable<PlayerRecord>,
  ) {
    this.ownSubscription = ownPlayers.subscribe((player) => this.keep(player));
    this.records = new SharedStreams((id) =>
      repository
        .playerUserDataStream(id)
        .pipe(concatMap((user) => (user.id === '' ? of(emptyPlayerRecord) : this.withPresence(user)))),
    );
    this.presences = new SharedStreams((id) =>
      repository.presenceStream(id).pipe(tap((presence) => this.replacePresence(id, presence))),
    );
  }

  close(): void {
    this.isClosed = true;
    this.ownSubscription.unsubscribe();
    for (const subscription of this.fresh.values()) subscription.unsubscribe();
    this.records.close();
    this.presences.close();
  }

  get all(): Iterable<PlayerRecord> {
    return this.cache.values();
  }

  cachedPlayer(playerId: string): PlayerRecord {
    return this.cache.get(playerId) ?? emptyPlayerRecord;
  }

  private keep(player: PlayerRecord): void {
    this.cache.set(player.user.id, player);
  }

  /** Adds players from a list. Records that are cached already are newer and stay. */
  cachePlayers(players: readonly PlayerRecord[]): void {
    for (const player of players) {
      const { id } = player.user;
      if (id === '' || this.cache.has(id)) continue;
      this.keep(player);
      this.keepFresh(id);
    }
  }

  /** Returns the cached record, or reads it once and keeps it up to date. */
  fetchPlayer(playerId: string): Promise<PlayerRecord> {
    this.keepFresh(playerId);
    const player = this.cachedPlayer(playerId);
    if (!isEmptyPlayer(player)) return Promise.resolve(player);
    return firstOf(this.records.of(playerId), emptyPlayerRecord);
  }

  playerStream(playerId: string): Observable<PlayerRecord> {
    if (playerId === this.repository.playerId) return this.ownPlayers;
    return this.records.of(playerId);
  }

  nameStream(playerId: string): Observable<string> {
    return this.playerStream(playerId).pipe(map(foundPlayerName), distinctUntilChanged());
  }

  playerOnlineStream(playerId: string): Observable<boolean> {
    return this.presences.of(playerId).pipe(
      map((presence) => {
        const player = this.cachedPlayer(playerId);
        return isEmptyPlayer(player) ? presence.status === 'online' : isPlayerOnline(player);
      }),
      catchError((error) => {
        console.error(`The presence of ${playerId} cannot be followed`, error);
        return of(false);
      }),
      distinctUntilChanged(),
    );
  }

  onlineMemberCountStream(playerIds: readonly string[]): Observable<number> {
    const ids = [...new Set(playerIds)];
    if (ids.length === 0) return of(0);
    return combineLatest(ids.map((id) => this.playerOnlineStream(id))).pipe(
      map((flags) => flags.filter(Boolean).length),
      distinctUntilChanged(),
    );
  }

  private async withPresence(user: UserData): Promise<PlayerRecord> {
    const player = { user, presence: await firstOf(this.presences.of(user.id), defaultPresence) };
    this.keep(player);
    return player;
  }

  private replacePresence(playerId: string, { status, lastSeen }: UserPresenceData): void {
    const player = this.cache.get(playerId);
    if (player) this.keep({ ...player, presence: presenceNow(status, lastSeen) });
  }

  /** Keeps a player's record up to date, and stops doing so for the least recently used one. */
  private keepFresh(playerId: string): void {
    if (playerId === this.repository.playerId || this.isClosed) return;
    const subscription =
      this.fresh.get(playerId) ??
      this.records.of(playerId).subscribe({
        error: (error) => console.error(`Player ${playerId} cannot be followed`, error),
      });
    this.fresh.delete(playerId);
    this.fresh.set(playerId, subscription);
    const [oldest] = this.fresh.keys();
    if (this.fresh.size > keptFresh && oldest !== undefined) {
      this.fresh.get(oldest)?.unsubscribe();
      this.fresh.delete(oldest);
    }
  }
}

/** Returns the stream's first value; `otherwise` if it fails or has none. */
function firstOf<Value>(stream: Observable<Value>, otherwise: Value): Promise<Value> {
  return firstValueFrom(stream, { defaultValue: otherwise }).catch(() => otherwise);
}
