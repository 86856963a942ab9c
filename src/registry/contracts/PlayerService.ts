import type { Observable } from 'rxjs';
import type { Timestamp } from '../../backend/Timestamp';
import type { PlayerCohort } from '../../records/PlayerCohort';
import type { PlayerRecord } from '../../records/PlayerRecord';
import type { PrivateUserData } from '../../records/PrivateUserData';
import type { Result } from '../../records/Result';
import type { UserData } from '../../records/UserData';
import type { WordUsage } from '../../records/WordUsage';
import { serviceKey } from '../Registry';

export type PlayerSearchStatus =
  'none' | 'searching' | 'invalidSearchTerm' | 'playerExists' | 'playerDoesNotExists';

export interface PlayerSearchResult {
  readonly query: string;
  readonly status: PlayerSearchStatus;
  /** Why the text can't be a name; "" otherwise. */
  readonly message: string;
  readonly players: readonly PlayerRecord[];
}

/** A change of the own public record; what is absent stays. */
export interface PlayerProfileUpdate {
  readonly photo?: string;
  readonly displayName?: string;
}

/** The signed-in player, and every other player the game has met. "No player" is the empty record. */
export interface PlayerService {
  readonly playerId: string;
  /** The own record as last seen; the empty one until it is loaded. */
  readonly currentPlayer: PlayerRecord;
  /** The own record, the latest first, from the moment it is known. */
  readonly currentPlayers: Observable<PlayerRecord>;
  readonly privateUser: PrivateUserData;
  /** The private record, the latest first, from the moment it is known. */
  readonly privateUsers: Observable<PrivateUserData>;
  readonly cohorts: Observable<PlayerCohort>;
  /** The time by the server's clock, to compare times with that the server has set. */
  serverNow(): Timestamp;
  /** A restricted player gets no recommendations. */
  readonly isRestricted: boolean;
  readonly restrictions: Observable<boolean>;

  /** The empty record when there is no such player yet. Fails when it can't be read. */
  loadCurrentPlayer(): Promise<PlayerRecord>;
  fetchPlayer(playerId: string): Promise<PlayerRecord>;
  cachedPlayer(playerId: string): PlayerRecord;
  cachePlayers(players: readonly PlayerRecord[]): void;
  /** Another player's record and every change of it, shared by all who look. */
  playerStream(playerId: string): Observable<PlayerRecord>;
  playerOnlineStream(playerId: string): Observable<boolean>;
  onlineMemberCountStream(playerIds: readonly string[]): Observable<number>;
  /** The address of a player's picture and every new one, shared by all who look; "" for none. */
  avatarStream(playerId: string): Observable<string>;
  /** The same, as far as it is known already. */
  cachedAvatarUrl(playerId: string): string | undefined;
  avatarUrlFor(playerId: string): Promise<string>;

  /** Another player of this name, or the empty record. Fails when that can't be found out. */
  isNameTaken(name: string): Promise<PlayerRecord>;
  generateAvailableUserName(): Promise<string>;
  createPlayerFromDisplayName(displayName: string, photo: string): Promise<PlayerRecord>;
  createPlayer(userName: string, displayName: string, photo: string): Promise<PlayerRecord>;

  /** Answers nothing when nothing is stored, and fails when that can't be read. */
  loadWordUsage(): Promise<WordUsage | undefined>;
  saveWordUsage(usage: WordUsage): Promise<boolean>;

  /** False when the name is too short or could not be stored. */
  updateDisplayName(name: string): Promise<boolean>;
  /** Stores a PNG as the own picture and answers its address; undefined when that failed. */
  uploadAvatar(png: Uint8Array): Promise<string | undefined>;
  updatePlayerProfile(update: PlayerProfileUpdate): Promise<Result<UserData>>;

  setPlayerSearchQuery(text: string): void;
  clearPlayerSearchQuery(): void;
  readonly playerSearchResults: Observable<PlayerSearchResult>;
  checkPlayerName(text: string): void;
  readonly playerNameCheckResults: Observable<PlayerSearchResult>;

  facebookFriendIds(): Promise<readonly string[]>;
  facebookFriendPlayers(): Promise<readonly PlayerRecord[]>;
  /** Without the players whom the signed-in one already has a game with. */
  excludeRecentOpponents(players: readonly PlayerRecord[]): PlayerRecord[];

  setPresence(online: boolean): Promise<void>;
}
export const PlayerService = serviceKey<PlayerService>('PlayerService');
