import {
  BehaviorSubject,
  combineLatest,
  concatMap,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  of,
  ReplaySubject,
  type Subscription,
  share,
  tap,
} from 'rxjs';
import type { Backend } from '../../backend/Backend';
import { Timestamp } from '../../backend/Timestamp';
import type { PlayerCohort } from '../../records/PlayerCohort';
import {
  emptyPlayerRecord,
  isEmptyPlayer,
  isPlayerOnline,
  orderSearchResults,
  type PlayerRecord,
  playerDisplayName,
  shownTitle,
} from '../../records/PlayerRecord';
import type { PlayerStats } from '../../records/PlayerStats';
import type { PrivateUserData } from '../../records/PrivateUserData';
import type { Result } from '../../records/Result';
import { sameRecord } from '../../records/sameRecord';
import { TrackingEvent } from '../../records/tracking';
import { avatarPath, isPhotoAddress, storageScheme, type UserData } from '../../records/UserData';
import { presenceNow, type UserPresenceData } from '../../records/UserPresenceData';
import type { WordUsage } from '../../records/WordUsage';
import type { GamesService } from '../../registry/contracts/GamesService';
import type { PlayerProfileUpdate, PlayerService } from '../../registry/contracts/PlayerService';
import type { StorageService } from '../../registry/contracts/StorageService';
import { Disposer } from '../../state/Disposer';
import { PlayerCallables, playerOfEntry } from '../callables/PlayerCallables';
import { SharedStreams } from '../streams';
import { Avatars } from './Avatars';
import { PlayerRepository } from './PlayerRepository';
import { PlayerSearch } from './PlayerSearch';
import { nameNumberWidths, userNameBase, validateUserName, withNameNumber } from './userNames';

/** Players met more recently than this many others are kept fresh; the rest are looked up when needed again. */
const keptFresh = 100;
/** The longest that a timer can wait. */
const longestTimer = 2 ** 31 - 1;

export interface LivePlayersOptions {
  readonly playerId: string;
  readonly backend: Pick<Backend, 'documents' | 'presence' | 'functions'>;
  readonly storage: StorageService;
  /** Looked up late: the games need the players first. */
  readonly games: () => Pick<GamesService, 'isBlockedOpponent' | 'loadedGames'>;
  /** Gives a new player the first coins, power-ups and colours; leaves a stored purse alone. */
  readonly createInventory: () => Promise<unknown>;
  readonly generateUserName: (numberWidth: number) => string | Promise<string>;
  readonly fetchFacebookFriendIds: () => Promise<readonly string[]>;
  readonly logEvent: (
    event: TrackingEvent,
    properties: Readonly<Record<string, unknown>>,
    onlyIfChanged: boolean,
    onlyOnce: boolean,
  ) => void;
}

/** The signed-in player and the players around, each read once and then kept up to date. */
export class LivePlayers implements PlayerService {
  readonly playerId: string;
  private readonly owned = new Disposer();
  private readonly repository: PlayerRepository;
  private readonly callables: PlayerCallables;

  private readonly own = new BehaviorSubject<PlayerRecord>(emptyPlayerRecord);
  private readonly privates = new ReplaySubject<PrivateUserData>(1);
  private readonly restricted = new BehaviorSubject(false);
  private lastPrivate: PrivateUserData = {};
  private restrictTill: Timestamp | undefined;
  private endRestriction = () => {};
  private serverAhead = 0;
  private wantsOnline = true;

  private readonly cache = new Map<string, PlayerRecord>();
  private readonly fresh = new Map<string, Subscription>();
  private readonly records: SharedStreams<PlayerRecord>;
  private readonly presences: SharedStreams<UserPresenceData>;
  private readonly avatars: Avatars;
  private readonly search: PlayerSearch;
  private readonly nameCheck: PlayerSearch;
  private readonly friends: Promise<{ ids: readonly string[]; players: readonly PlayerRecord[] }>;
  private readonly friendIds: Promise<readonly string[]>;

  readonly currentPlayers: Observable<PlayerRecord> = this.own.pipe(
    filter((player) => !isEmptyPlayer(player)),
  );
  readonly privateUsers: Observable<PrivateUserData> = this.privates.asObservable();
  readonly restrictions: Observable<boolean> = this.restricted.pipe(distinctUntilChanged());
  readonly cohorts: Observable<PlayerCohort>;

  constructor(private readonly options: LivePlayersOptions) {
    const { playerId, backend, storage } = options;
    this.playerId = playerId;
    this.repository = new PlayerRepository(backend, playerId);
    this.callables = new PlayerCallables(backend.functions);
    this.records = new SharedStreams((id) =>
      this.repository.playerUserDataStream(id).pipe(
        filter((user) => user.id !== ''),
        concatMap((user) => this.withPresence(user)),
      ),
    );
    this.presences = new SharedStreams((id) =>
      this.repository.presenceStream(id).pipe(tap((presence) => this.replaceCachedPresence(id, presence))),
    );
    this.avatars = new Avatars(storage, playerId, (id) => this.userStream(id));
    this.search = new PlayerSearch((text) => this.findPlayers(text), 'playerDoesNotExists');
    this.nameCheck = new PlayerSearch(async (text) => {
      const namesake = await this.isNameTaken(text);
      return isEmptyPlayer(namesake) ? [] : [namesake];
    }, 'none');
    this.cohorts = this.repository.cohortStream().pipe(
      tap((cohort) => this.logCohort(cohort)),
      share({ connector: () => new ReplaySubject(1) }),
    );
    this.friendIds = options.fetchFacebookFriendIds().catch((error) => {
      console.error('The Facebook friends cannot be read', error);
      return [];
    });
    this.friends = this.friendIds.then(async (ids) => ({ ids, players: await this.loadFriends(ids) }));
    this.followOwnDocuments();
    this.announcePresence();
  }

  close(): void {
    this.owned.dispose();
    this.endRestriction();
    for (const subscription of this.fresh.values()) subscription.unsubscribe();
    for (const part of [this.records, this.presences, this.avatars, this.search, this.nameCheck])
      part.close();
    for (const subject of [this.own, this.privates, this.restricted]) subject.complete();
  }

  // The signed-in player

  get currentPlayer(): PlayerRecord {
    return this.own.value;
  }

  get privateUser(): PrivateUserData {
    return this.lastPrivate;
  }

  get isRestricted(): boolean {
    return this.restricted.value;
  }

  serverNow(): Timestamp {
    return Timestamp.fromMillis(Date.now() + this.serverAhead);
  }

  async loadCurrentPlayer(): Promise<PlayerRecord> {
    if (isEmptyPlayer(this.currentPlayer)) {
      const found = await this.repository.fetchOwnUserData();
      if (found.ok) this.takeOwnUser(found.value);
      else if (found.errorCode !== 1) throw new Error(found.message);
    }
    return this.currentPlayer;
  }

  async loadPlayerStats(): Promise<PlayerStats | undefined> {
    return (await this.repository.loadPrivateUser()).featureData?.playerProgress;
  }

  async loadWordUsage(): Promise<WordUsage | undefined> {
    return (await this.repository.loadPrivateUser()).featureData?.wordPack;
  }

  saveWordUsage(usage: WordUsage): Promise<boolean> {
    return this.repository.saveWordUsage(usage);
  }

  async updateDisplayName(name: string): Promise<boolean> {
    const displayName = name.trim();
    return displayName.length >= 3 && (await this.updatePlayerProfile({ displayName })).ok;
  }

  async uploadAvatar(png: Uint8Array): Promise<string | undefined> {
    const path = avatarPath(this.playerId);
    if (!(await this.options.storage.uploadPng(path, png))) return undefined;
    const photo = `${storageScheme}${path}`;
    // A player who is just being made takes the address along instead.
    if (isEmptyPlayer(this.currentPlayer)) return photo;
    return (await this.updatePlayerProfile({ photo })).ok ? photo : undefined;
  }

  async updatePlayerProfile(update: PlayerProfileUpdate): Promise<Result<UserData>> {
    const updated = await this.repository.updateProfile(update);
    if (updated.ok) this.takeOwnUser(updated.value);
    return updated;
  }

  async setPresence(online: boolean): Promise<void> {
    this.wantsOnline = online;
    await this.repository.setPresence(online ? 'online' : 'offline');
  }

  // Becoming a player

  async createPlayerFromDisplayName(displayName: string, photo: string): Promise<PlayerRecord> {
    if (displayName !== '') {
      const name = await this.addNameNumber(userNameBase(displayName));
      if (validateUserName(name) === undefined) {
        const player = await this.createPlayer(name, displayName, photo);
        if (!isEmptyPlayer(player)) return player;
      }
    }
    const name = await this.generateAvailableUserName();
    return name === '' ? emptyPlayerRecord : this.createPlayer(name, displayName, photo);
  }

  async createPlayer(userName: string, displayName: string, photo: string): Promise<PlayerRecord> {
    const created = await this.repository.createUserDocument(
      displayName.slice(0, 100),
      isPhotoAddress(photo, this.playerId) ? photo : '',
      userName.toLowerCase(),
    );
    if (!created.ok && created.errorCode !== 3) throw new Error(created.message);
    await this.options.createInventory();
    await this.repository.ensurePrivateUser();
    // The record is announced last: whoever waits for it finds everything in place.
    if (created.ok) this.takeOwnUser(created.value);
    return this.currentPlayer;
  }

  addNameNumber(base: string): Promise<string> {
    return this.firstFreeName((width) => withNameNumber(base, width));
  }

  generateAvailableUserName(): Promise<string> {
    return this.firstFreeName(this.options.generateUserName);
  }

  async isNameTaken(name: string): Promise<PlayerRecord> {
    for (const player of this.cache.values()) {
      if (player.user.id !== this.playerId && playerDisplayName(player) === name) return player;
    }
    const found = await this.repository.findUserByName(name);
    if (found.ok) {
      const player = await this.withPresence(found.value);
      this.keepFresh(player.user.id);
      return player;
    }
    if (found.errorCode !== 1) throw new Error(found.message);
    return emptyPlayerRecord;
  }

  // Other players

  cachedPlayer(playerId: string): PlayerRecord {
    return this.cache.get(playerId) ?? emptyPlayerRecord;
  }

  async fetchPlayer(playerId: string): Promise<PlayerRecord> {
    let player = this.cachedPlayer(playerId);
    if (isEmptyPlayer(player)) {
      const found = await this.repository.fetchUserData(playerId);
      if (!found.ok) return emptyPlayerRecord;
      player = await this.withPresence(found.value);
    }
    this.keepFresh(playerId);
    return player;
  }

  cachePlayers(players: readonly PlayerRecord[]): void {
    for (const player of players) {
      const { id } = player.user;
      if (id === '' || this.cache.has(id)) continue;
      this.cache.set(id, player);
      this.keepFresh(id);
    }
  }

  playerStream(playerId: string): Observable<PlayerRecord> {
    return playerId === this.playerId ? this.currentPlayers : this.records.of(playerId);
  }

  playerOnlineStream(playerId: string): Observable<boolean> {
    return this.presences.of(playerId).pipe(
      map((presence) => {
        const player = this.cachedPlayer(playerId);
        return isEmptyPlayer(player)
          ? presence.status === 'online'
          : isPlayerOnline(player, this.serverNow());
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

  avatarStream(playerId: string): Observable<string> {
    return this.avatars.of(playerId);
  }

  cachedAvatarUrl(playerId: string): string | undefined {
    return this.avatars.knownAddress(playerId);
  }

  avatarUrlFor(playerId: string): Promise<string> {
    return this.avatars.addressOf(playerId);
  }

  // Finding players

  get playerSearchResults() {
    return this.search.results;
  }

  get playerNameCheckResults() {
    return this.nameCheck.results;
  }

  setPlayerSearchQuery(text: string): void {
    this.search.search(text);
  }

  clearPlayerSearchQuery(): void {
    this.search.search(undefined);
  }

  checkPlayerName(text: string): void {
    this.nameCheck.search(text);
  }

  facebookFriendIds(): Promise<readonly string[]> {
    return this.friendIds;
  }

  async facebookFriendPlayers(): Promise<readonly PlayerRecord[]> {
    return (await this.friends).players.map((player) => this.cache.get(player.user.id) ?? player);
  }

  excludeRecentOpponents(players: readonly PlayerRecord[]): PlayerRecord[] {
    const opponents = new Set(
      this.options
        .games()
        .loadedGames()
        .map((game) => game.opponentId),
    );
    return players.filter((player) => !isEmptyPlayer(player) && !opponents.has(player.user.id));
  }

  private async findPlayers(text: string): Promise<readonly PlayerRecord[]> {
    const entries = await this.callables.searchPlayers(text);
    const games = this.options.games();
    return entries
      .map(playerOfEntry)
      .filter(({ user }) => user.id !== this.playerId && !games.isBlockedOpponent(user.id))
      .sort(orderSearchResults);
  }

  private async loadFriends(ids: readonly string[]): Promise<readonly PlayerRecord[]> {
    if (ids.length === 0) return [];
    try {
      const entries = await this.callables.fbFriends(ids);
      const players = entries.filter((entry) => entry.fbId !== undefined).map(playerOfEntry);
      this.cachePlayers(players);
      return players;
    } catch (error) {
      console.error('The Facebook friends who play cannot be read', error);
      return [];
    }
  }

  private async firstFreeName(candidate: (width: number) => string | Promise<string>): Promise<string> {
    for (const width of nameNumberWidths) {
      const name = await candidate(width);
      if (isEmptyPlayer(await this.isNameTaken(name))) return name;
    }
    return '';
  }

  // Keeping up

  private followOwnDocuments(): void {
    const report = (error: unknown) => console.error('The own player cannot be followed', error);
    this.owned.add(
      this.repository.playerUserDataStream(this.playerId).subscribe({
        next: (user) => {
          // A player who is just being made is announced when everything is in place.
          if (user.id !== '' && !isEmptyPlayer(this.currentPlayer)) this.takeOwnUser(user);
        },
        error: report,
      }),
    );
    this.owned.add(
      this.repository.privateUserStream().subscribe({
        next: (record) => {
          this.lastPrivate = record;
          this.privates.next(record);
        },
        error: report,
      }),
    );
  }

  private announcePresence(): void {
    const { connected } = this.options.backend.presence;
    this.owned.add(
      connected.pipe(filter(Boolean)).subscribe(async () => {
        try {
          await this.repository.armOfflineUpdate();
          if (!this.owned.disposed) await this.setPresence(this.wantsOnline);
        } catch (error) {
          console.warn('The presence cannot be announced', error);
        }
      }),
    );
    this.owned.add(
      this.repository.watchServerTime((milliseconds) => {
        this.serverAhead = milliseconds - Date.now();
      }),
    );
  }

  private takeOwnUser(user: UserData): void {
    if (this.owned.disposed || sameRecord(user, this.currentPlayer.user)) return;
    const player = { user, presence: presenceNow('online') };
    this.cache.set(user.id, player);
    this.own.next(player);
    const { drawings = 0, guessing = 0, games = 0 } = user.stats ?? {};
    this.options.logEvent(
      TrackingEvent.playerStats,
      { drawings, guesses: guessing, games, level: user.level ?? 0, title: shownTitle(player) },
      true,
      true,
    );
    const { restrictTill } = user;
    if (restrictTill && !restrictTill.equals(this.restrictTill)) {
      this.restrictTill = restrictTill;
      this.checkRestriction();
    }
  }

  private checkRestriction(): void {
    this.endRestriction();
    const left = (this.restrictTill?.toMillis() ?? 0) - this.serverNow().toMillis();
    this.restricted.next(left >= 0);
    if (left < 0) return;
    this.endRestriction = this.owned.after(Math.min(left + 1, longestTimer), () => this.checkRestriction());
  }

  private logCohort({ retention, activity, engagement }: PlayerCohort): void {
    this.options.logEvent(TrackingEvent.playerCohort, { retention, engagement, activity }, true, true);
  }

  private userStream(playerId: string): Observable<UserData> {
    return this.playerStream(playerId).pipe(map(({ user }) => user));
  }

  private async withPresence(user: UserData): Promise<PlayerRecord> {
    const player = { user, presence: await this.repository.fetchPresence(user.id) };
    this.cache.set(user.id, player);
    return player;
  }

  private replaceCachedPresence(playerId: string, presence: UserPresenceData): void {
    const player = this.cache.get(playerId);
    if (player)
      this.cache.set(playerId, { ...player, presence: presenceNow(presence.status, presence.lastSeen) });
  }

  /** Follows the player's record; whoever was met longest ago makes room. */
  private keepFresh(playerId: string): void {
    if (playerId === this.playerId || this.owned.disposed) return;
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
