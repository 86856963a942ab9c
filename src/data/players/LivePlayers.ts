import { BehaviorSubject, filter, map, type Observable, ReplaySubject, share, tap } from 'rxjs';
import type { Backend } from '../../backend/Backend';
import type { Timestamp } from '../../backend/Timestamp';
import type { PlayerCohort } from '../../records/PlayerCohort';
import {
  emptyPlayerRecord,
  isEmptyPlayer,
  orderSearchResults,
  type PlayerRecord,
  playerDisplayName,
  shownTitle,
} from '../../records/PlayerRecord';
import type { PrivateUserData } from '../../records/PrivateUserData';
import type { Result } from '../../records/Result';
import { sameRecord } from '../../records/sameRecord';
import { TrackingEvent } from '../../records/tracking';
import { avatarPath, isPhotoAddress, storageScheme, type UserData } from '../../records/UserData';
import { presenceNow } from '../../records/UserPresenceData';
import type { WordUsage } from '../../records/WordUsage';
import type { GamesService } from '../../registry/contracts/GamesService';
import type { PlayerProfileUpdate, PlayerService } from '../../registry/contracts/PlayerService';
import type { StorageService } from '../../registry/contracts/StorageService';
import { Disposer } from '../../state/Disposer';
import { PlayerCallables, playerOfEntry } from '../callables/PlayerCallables';
import { Avatars } from './Avatars';
import { MetPlayers } from './MetPlayers';
import { OwnPresence } from './OwnPresence';
import { PlayerRepository } from './PlayerRepository';
import { PlayerSearch } from './PlayerSearch';
import { Restriction } from './Restriction';
import { nameNumberWidths, userNameBase, validateUserName, withNameNumber } from './userNames';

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

/** The signed-in player, and the way to all others. */
export class LivePlayers implements PlayerService {
  readonly playerId: string;
  private readonly resources = new Disposer();
  private readonly repository: PlayerRepository;
  private readonly callables: PlayerCallables;

  private readonly own = new BehaviorSubject<PlayerRecord>(emptyPlayerRecord);
  private readonly privates = new ReplaySubject<PrivateUserData>(1);
  private lastPrivate: PrivateUserData = {};
  private readonly presence: OwnPresence;
  private readonly restriction: Restriction;

  private readonly met: MetPlayers;
  private readonly avatars: Avatars;
  private readonly search: PlayerSearch;
  private readonly nameCheck: PlayerSearch;
  private readonly friends: Promise<readonly PlayerRecord[]>;
  private readonly friendIds: Promise<readonly string[]>;

  readonly currentPlayers: Observable<PlayerRecord> = this.own.pipe(
    filter((player) => !isEmptyPlayer(player)),
  );
  readonly privateUsers: Observable<PrivateUserData> = this.privates.asObservable();
  readonly restrictions: Observable<boolean>;
  readonly cohorts: Observable<PlayerCohort>;

  constructor(private readonly options: LivePlayersOptions) {
    const { playerId, backend, storage } = options;
    this.playerId = playerId;
    this.repository = new PlayerRepository(backend, playerId);
    this.callables = new PlayerCallables(backend.functions);
    this.presence = new OwnPresence(this.repository, backend.presence.connected);
    this.restriction = new Restriction(() => this.serverNow());
    this.restrictions = this.restriction.changes;
    this.met = new MetPlayers(this.repository, () => this.serverNow());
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
    this.friends = this.friendIds.then((ids) => this.loadFriends(ids));
    this.followOwnDocuments();
  }

  close(): void {
    this.resources.dispose();
    const parts = [this.presence, this.restriction, this.met, this.avatars, this.search, this.nameCheck];
    for (const part of parts) part.close();
    this.own.complete();
    this.privates.complete();
  }

  // The signed-in player

  get currentPlayer(): PlayerRecord {
    return this.own.value;
  }

  get privateUser(): PrivateUserData {
    return this.lastPrivate;
  }

  get isRestricted(): boolean {
    return this.restriction.isOn;
  }

  serverNow(): Timestamp {
    return this.presence.serverNow();
  }

  async loadCurrentPlayer(): Promise<PlayerRecord> {
    if (isEmptyPlayer(this.currentPlayer)) {
      const found = await this.repository.fetchOwnUserData();
      if (found.ok) this.takeOwnUser(found.value);
      else if (found.errorCode !== 1) throw new Error(found.message);
    }
    return this.currentPlayer;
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

  setPresence(online: boolean): Promise<void> {
    return this.presence.set(online);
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
    for (const player of this.met.all) {
      if (player.user.id !== this.playerId && playerDisplayName(player) === name) return player;
    }
    const found = await this.repository.findUserByName(name);
    if (found.ok) return this.met.fetch(found.value.id);
    if (found.errorCode !== 1) throw new Error(found.message);
    return emptyPlayerRecord;
  }

  // Other players

  cachedPlayer(playerId: string): PlayerRecord {
    return this.met.cached(playerId);
  }

  fetchPlayer(playerId: string): Promise<PlayerRecord> {
    return this.met.fetch(playerId);
  }

  cachePlayers(players: readonly PlayerRecord[]): void {
    this.met.add(players);
  }

  playerStream(playerId: string): Observable<PlayerRecord> {
    return playerId === this.playerId ? this.currentPlayers : this.met.recordStream(playerId);
  }

  playerOnlineStream(playerId: string): Observable<boolean> {
    return this.met.onlineStream(playerId);
  }

  onlineMemberCountStream(playerIds: readonly string[]): Observable<number> {
    return this.met.onlineCountStream(playerIds);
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
    return (await this.friends).map((player) => this.met.cached(player.user.id));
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
    this.resources.add(
      this.repository.playerUserDataStream(this.playerId).subscribe({
        next: (user) => {
          // A player who is just being made is announced when everything is in place.
          if (user.id !== '' && !isEmptyPlayer(this.currentPlayer)) this.takeOwnUser(user);
        },
        error: report,
      }),
    );
    this.resources.add(
      this.repository.privateUserStream().subscribe({
        next: (record) => {
          this.lastPrivate = record;
          this.privates.next(record);
        },
        error: report,
      }),
    );
  }

  private takeOwnUser(user: UserData): void {
    if (this.resources.disposed || sameRecord(user, this.currentPlayer.user)) return;
    const player = { user, presence: presenceNow('online') };
    this.met.keep(player);
    this.own.next(player);
    const { drawings = 0, guessing = 0, games = 0 } = user.stats ?? {};
    this.options.logEvent(
      TrackingEvent.playerStats,
      { drawings, guesses: guessing, games, level: user.level ?? 0, title: shownTitle(player) },
      true,
      true,
    );
    this.restriction.setEnd(user.restrictTill);
  }

  private logCohort({ retention, activity, engagement }: PlayerCohort): void {
    this.options.logEvent(TrackingEvent.playerCohort, { retention, engagement, activity }, true, true);
  }

  private userStream(playerId: string): Observable<UserData> {
    return this.playerStream(playerId).pipe(map(({ user }) => user));
  }
}
