import { firstValueFrom, map, type Observable, of } from 'rxjs';
import { type Backend, presenceServerTime } from '../../backend/Backend';
import { BackendError } from '../../backend/BackendError';
import { serverTime, type Transaction } from '../../backend/Documents';
import { replaceWith } from '../../backend/FieldChanges';
import { isId } from '../../backend/shared/ids';
import { documentPath } from '../../records/documentPath';
import type { Presence } from '../../records/enumerations';
import { gameListShape } from '../../records/GameList';
import { type PlayerCohort, unknownCohort } from '../../records/PlayerCohort';
import { type PlayerInventory, playerInventoryToJson } from '../../records/PlayerInventory';
import { type PrivateUserData, privateUserDataToJson } from '../../records/PrivateUserData';
import { Result } from '../../records/Result';
import { emptyUserData, newUserData, type UserData, userDataToJson } from '../../records/UserData';
import { defaultPresence, type UserPresenceData } from '../../records/UserPresenceData';
import type { WordUsage } from '../../records/WordUsage';
import { where } from '../../records/where';
import type { PlayerProfileUpdate } from '../../registry/contracts/OwnPlayer';
import { loadOnce } from '../../state/loadOnce';
import { type Collection, openCollection } from '../openCollection';
import { liveDocument } from '../streams';

const userResult = (user: UserData) => Result(user, 'UserData');
const userError = (code: number, message: string) => Result.error(code, message, 'UserData');
const noSuchUser = () => userError(1, 'user does not exists');

/** Reads and writes the documents of players, for the signed-in one. */
export class PlayerRepository {
  private readonly users: Collection<'users'>;
  private readonly presences: Collection<'presence'>;
  private readonly privateUsers: Collection<'private_user'>;
  private readonly cohorts: Collection<'player_cohorts'>;
  private readonly presenceNode: readonly string[];

  constructor(
    private readonly backend: Pick<Backend, 'documents' | 'presence'>,
    readonly playerId: string,
  ) {
    const { documents } = backend;
    this.users = openCollection(documents, 'users');
    this.presences = openCollection(documents, 'presence');
    this.privateUsers = openCollection(documents, 'private_user');
    this.cohorts = openCollection(documents, 'player_cohorts');
    this.presenceNode = ['presence', playerId];
  }

  /** Error 1 means that there is no such player, error 2 that the backend couldn't be asked. */
  fetchUserData(playerId: string): Promise<Result<UserData>> {
    return Result.of(async () => {
      if (!isId(playerId)) return userError(1, 'Invalid user id');
      const user = await this.users.get(playerId);
      return user ? userResult(user) : noSuchUser();
    }, 'UserData');
  }

  fetchOwnUserData(): Promise<Result<UserData>> {
    return this.fetchUserData(this.playerId);
  }

  /** Fails without a connection, unlike `fetchOwnUserData`, which may then return an older record. */
  async loadLatestUser(): Promise<UserData | undefined> {
    return (await this.users.query({ ids: [this.playerId], limit: 1 }))[0];
  }

  presenceStream(playerId: string): Observable<UserPresenceData> {
    if (!isId(playerId)) return of(defaultPresence);
    return liveDocument(this.presences, playerId).pipe(map((presence) => presence ?? defaultPresence));
  }

  findUserByName(name: string): Promise<Result<UserData>> {
    return Result.of(async () => {
      const value = name.trim().normalize().toLowerCase();
      const [user] = await this.users.query({ where: [where('users', 'name', '==', value)], limit: 1 });
      return user ? userResult(user) : noSuchUser();
    }, 'UserData');
  }

  playerUserDataStream(playerId: string): Observable<UserData> {
    if (!isId(playerId)) return of(emptyUserData);
    return liveDocument(this.users, playerId).pipe(map((user) => user ?? emptyUserData));
  }

  privateUserStream(): Observable<PrivateUserData> {
    return liveDocument(this.privateUsers, this.playerId).pipe(map((found) => found ?? {}));
  }

  /** Fails if the record can't be read: an empty one in its place would lead to overwriting the real one. */
  async loadPrivateUser(): Promise<PrivateUserData> {
    return (await this.privateUsers.get(this.playerId)) ?? {};
  }

  cohortStream(): Observable<PlayerCohort> {
    return liveDocument(this.cohorts, this.playerId).pipe(map((cohort) => cohort ?? unknownCohort));
  }

  /** Takes effect at once and is retried until the backend responds. Fails only if the backend refuses. */
  updateProfile({ photo, photoUpdatedAt, displayName }: PlayerProfileUpdate): Promise<Result<UserData>> {
    return Result.of(async () => {
      await this.users.update(this.playerId, {
        updated_at: serverTime(),
        display_name: displayName,
        photo,
        photo_updated_at: photo === undefined ? undefined : (photoUpdatedAt ?? serverTime()),
      });
      // The player's own record is being watched, so this reads from the cache and can't fail.
      return userResult(await firstValueFrom(this.playerUserDataStream(this.playerId)));
    }, 'UserData');
  }

  /**
   * Creates everything that a player needs, in one write, so that nobody is left with a part of it. Returns the stored
   * record if there is one already. Error 3 means that another player has the name.
   */
  createUserDocument(
    displayName: string,
    photo: string,
    userName: string,
    inventory: PlayerInventory,
  ): Promise<Result<UserData>> {
    const taken = () => userError(3, `Player with ${userName} already exists`);
    const path = this.users.document(this.playerId);
    const create = async (transaction: Transaction) => {
      const [found, namesake] = await Promise.all([transaction.get(path), this.findUserByName(userName)]);
      const stored = this.users.read(found);
      if (stored) return userResult(stored);
      if (namesake.ok) return taken();
      if (namesake.errorCode !== 1) return namesake;
      const user = newUserData(displayName, this.playerId, userName, photo);
      transaction
        .set(path, userDataToJson(user))
        .set(documentPath('users/games', this.playerId, 'gameList'), gameListShape.write({ gameIds: [] }))
        .set(documentPath('inventory', this.playerId), playerInventoryToJson(inventory))
        .set(documentPath('private_user', this.playerId), privateUserDataToJson({}));
      return userResult(user);
    };
    return Result.of(async () => {
      try {
        return await this.backend.documents.transaction(create);
      } catch (error) {
        if (error instanceof BackendError && error.code === 'already-exists') return taken();
        throw error;
      }
    }, 'UserData');
  }

  /** The record is missing if an earlier version of the game was closed while it created the player. */
  private readonly ensurePrivateUser = loadOnce(() => this.privateUsers.createIfMissing(this.playerId, {}));

  async saveWordUsage(usage: WordUsage): Promise<boolean> {
    try {
      await this.ensurePrivateUser();
      await this.privateUsers.update(this.playerId, { featureData: { wordPack: replaceWith(usage) } });
      return true;
    } catch (error) {
      console.error('The word history could not be saved', error);
      return false;
    }
  }

  async setPresence(status: Presence): Promise<void> {
    try {
      await this.backend.presence.setNode(this.presenceNode, { status, last_seen: presenceServerTime });
    } catch (error) {
      console.warn('The presence was not stored', error);
    }
  }

  /** Lets the backend set this player to offline when the connection is lost. */
  armOfflineUpdate(): Promise<void> {
    const offline = { status: 'offline', last_seen: presenceServerTime };
    return this.backend.presence.onDisconnectUpdate(this.presenceNode, offline);
  }
}
