import type { Observable } from 'rxjs';
import type { PlayerCohort } from '../../records/PlayerCohort';
import type { PlayerRecord } from '../../records/PlayerRecord';
import type { PrivateUserData } from '../../records/PrivateUserData';
import type { Result } from '../../records/Result';
import type { UserData } from '../../records/UserData';
import type { WordUsage } from '../../records/WordUsage';
import { serviceKey } from '../Registry';

/** A change of the own public record; what is absent stays. */
export interface PlayerProfileUpdate {
  readonly photo?: string;
  readonly displayName?: string;
}

/** The signed-in player. "No player" is the empty record. */
export interface OwnPlayer {
  readonly playerId: string;
  /** The own record as last seen; the empty one until it is loaded. */
  readonly currentPlayer: PlayerRecord;
  /** The own record, the latest first, from the moment it is known. */
  readonly currentPlayers: Observable<PlayerRecord>;
  readonly privateUser: PrivateUserData;
  /** The private record, the latest first, from the moment it is known. */
  readonly privateUsers: Observable<PrivateUserData>;
  readonly cohorts: Observable<PlayerCohort>;

  /** The empty record when there is no such player yet. Fails when it can't be read. */
  loadCurrentPlayer(): Promise<PlayerRecord>;
  /** False when the name is too short or could not be stored. */
  updateDisplayName(name: string): Promise<boolean>;
  /** Stores a PNG as the own picture and returns its address; undefined when that failed. */
  uploadAvatar(png: Uint8Array): Promise<string | undefined>;
  updatePlayerProfile(update: PlayerProfileUpdate): Promise<Result<UserData>>;

  /** Returns nothing when nothing is stored, and fails when that can't be read. */
  loadWordUsage(): Promise<WordUsage | undefined>;
  saveWordUsage(usage: WordUsage): Promise<boolean>;
}
export const OwnPlayer = serviceKey<OwnPlayer>('OwnPlayer');
