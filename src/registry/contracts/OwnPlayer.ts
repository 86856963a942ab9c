import type { Observable } from 'rxjs';
import type { Timestamp } from '../../backend/Timestamp';
import type { PlayerCohort } from '../../records/PlayerCohort';
import type { PlayerRecord } from '../../records/PlayerRecord';
import type { PrivateUserData } from '../../records/PrivateUserData';
import type { Result } from '../../records/Result';
import type { UserData } from '../../records/UserData';
import type { WordUsage } from '../../records/WordUsage';
import { serviceKey } from '../Registry';

/** A change of the player's own public record. Undefined fields stay as they are. */
export interface PlayerProfileUpdate {
  readonly photo?: string;
  /** When the photo was chosen, if that wasn't just now. */
  readonly photoUpdatedAt?: Timestamp;
  readonly displayName?: string;
}

/** The signed-in player. The empty record stands for "no player". */
export interface OwnPlayer {
  readonly playerId: string;
  /** The player's own record, or the empty one until it is loaded. */
  readonly currentPlayer: PlayerRecord;
  /** Emits the player's own record as soon as it is known, then every change. */
  readonly currentPlayers: Observable<PlayerRecord>;
  readonly privateUser: PrivateUserData;
  /** Emits the private record as soon as it is known, then every change. */
  readonly privateUsers: Observable<PrivateUserData>;
  readonly cohorts: Observable<PlayerCohort>;

  /** Returns the empty record if there is no such player yet. Fails if the record can't be read. */
  loadCurrentPlayer(): Promise<PlayerRecord>;
  /** Returns false if the name is too short or couldn't be stored. */
  updateDisplayName(name: string): Promise<boolean>;
  /** The latest chosen picture if it isn't stored yet, maybe since the game was closed. */
  readonly unsentPhoto: Uint8Array | undefined;
  /** Stores a PNG as the player's picture. Returns its address, or undefined if that failed. */
  uploadAvatar(png: Uint8Array): Promise<string | undefined>;
  updatePlayerProfile(update: PlayerProfileUpdate): Promise<Result<UserData>>;

  /** Returns undefined if nothing is stored. Fails if that can't be read. */
  loadWordUsage(): Promise<WordUsage | undefined>;
  saveWordUsage(usage: WordUsage): Promise<boolean>;
}
export const OwnPlayer = serviceKey<OwnPlayer>('OwnPlayer');
