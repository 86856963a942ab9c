import {
  BehaviorSubject,
  filter,
  firstValueFrom,
  type Observable,
  ReplaySubject,
  share,
  take,
  tap,
} from 'rxjs';
import { nowMillis } from '../../backend/clock';
import { browserStorage, saveItem } from '../../backend/storage';
import { Timestamp } from '../../backend/Timestamp';
import { ByteBuffer } from '../../records/ByteBuffer';
import type { PlayerCohort } from '../../records/PlayerCohort';
import { emptyPlayerRecord, isEmptyPlayer, type PlayerRecord, shownTitle } from '../../records/PlayerRecord';
import type { PrivateUserData } from '../../records/PrivateUserData';
import type { Result } from '../../records/Result';
import { sameRecord } from '../../records/sameRecord';
import { TrackingEvent } from '../../records/tracking';
import { avatarPath, storageScheme, type UserData } from '../../records/UserData';
import { presenceNow } from '../../records/UserPresenceData';
import type { WordUsage } from '../../records/WordUsage';
import type { OwnPlayer, PlayerProfileUpdate } from '../../registry/contracts/OwnPlayer';
import type { StorageService } from '../../registry/contracts/StorageService';
import { Disposer } from '../../state/Disposer';
import { minute } from '../../state/durations';
import type { PlayerRepository } from './PlayerRepository';

/** A photo is shown to its player at once, and stored as soon as there is a connection in this time. */
const photoPatience = 5 * minute;
/** Holds a photo and the time of the choice until it is stored, since the game may be closed before that. */
const unsentPhotos = browserStorage();
const photoKey = (playerId: string) => `photo.${playerId}`;

/** Logs an event, if requested only when its properties have changed, or only once. */
export type LogPlayerEvent = (
  event: TrackingEvent,
  properties: Readonly<Record<string, unknown>>,
  onlyIfChanged: boolean,
  onlyOnce: boolean,
) => void;

export class LiveOwnPlayer implements OwnPlayer {
  private readonly resources = new Disposer();
  private readonly own = new BehaviorSubject<PlayerRecord>(emptyPlayerRecord);
  private readonly privates = new ReplaySubject<PrivateUserData>(1);
  private lastPrivate: PrivateUserData = {};

  readonly playerId: string;
  readonly currentPlayers: Observable<PlayerRecord> = this.own.pipe(
    filter((player) => !isEmptyPlayer(player)),
  );
  readonly privateUsers: Observable<PrivateUserData> = this.privates.asObservable();
  readonly cohorts: Observable<PlayerCohort>;

  constructor(
    private readonly repository: PlayerRepository,
    private readonly storage: StorageService,
    private readonly logEvent: LogPlayerEvent,
  ) {
    this.playerId = repository.playerId;
    this.cohorts = repository.cohortStream().pipe(
      tap((cohort) => this.logCohort(cohort)),
      share({ connector: () => new ReplaySubject(1) }),
    );
    this.followOwnDocuments();
    this.resources.add(this.currentPlayers.pipe(take(1)).subscribe(() => void this.sendLastPhoto()));
  }

  close(): void {
    this.resources.dispose();
    this.own.complete();
    this.privates.complete();
  }

  get currentPlayer(): PlayerRecord {
    return this.own.value;
  }

  get privateUser(): PrivateUserData {
    return this.lastPrivate;
  }

  async loadCurrentPlayer(): Promise<PlayerRecord> {
    if (isEmptyPlayer(this.currentPlayer)) {
      const found = await this.repository.fetchOwnUserData();
      if (found.ok) this.take(found.value);
      else if (found.errorCode !== 1) throw new Error(found.message);
    }
    return this.currentPlayer;
  }

  async loadWordUsage(): Promise<WordUsage | undefined> {
    return (await this.repository.loadPrivateUser()).featureData?.wordPack;
  }

  async saveWordUsage(usage: WordUsage): Promise<boolean> {
    // A new player's private record is created together with the others.
    const player = await firstValueFrom(this.currentPlayers, { defaultValue: undefined });
    return player !== undefined && this.repository.saveWordUsage(usage);
  }

  async updateDisplayName(name: string): Promise<boolean> {
    const displayName = name.trim();
    return displayName.length >= 3 && (await this.updatePlayerProfile({ displayName })).ok;
  }

  get unsentPhoto(): Uint8Array | undefined {
    const [png, chosenAt] = unsentPhotos.getItem(photoKey(this.playerId))?.split(' ') ?? [];
    const { photoUpdatedAt } = this.currentPlayer.user;
    const isReplaced = photoUpdatedAt && photoUpdatedAt.toMillis() > Number(chosenAt);
    return png && !isReplaced ? ByteBuffer.fromBase64(png).toBytes() : undefined;
  }

  async uploadAvatar(png: Uint8Array): Promise<string | undefined> {
    const path = avatarPath(this.playerId);
    const photo = `${storageScheme}${path}`;
    // The photo of a player who is still being created is stored with the new record, which waits for it.
    if (isEmptyPlayer(this.currentPlayer))
      return (await this.storage.uploadPng(path, png)) ? photo : undefined;
    const unsent = `${new ByteBuffer(png).toBase64()} ${nowMillis()}`;
    saveItem(unsentPhotos, photoKey(this.playerId), unsent);
    const isStored = await this.storePhoto(unsent);
    this.forgetPhoto(unsent);
    return isStored ? photo : undefined;
  }

  async updatePlayerProfile(update: PlayerProfileUpdate): Promise<Result<UserData>> {
    const updated = await this.repository.updateProfile(update);
    if (updated.ok) this.take(updated.value);
    return updated;
  }

  /** Publishes the player's own record after it has changed in the backend. */
  take(user: UserData): void {
    if (this.resources.disposed || sameRecord(user, this.currentPlayer.user)) return;
    const player = { user, presence: presenceNow('online') };
    this.own.next(player);
    const { drawings = 0, guessing = 0, games = 0 } = user.stats ?? {};
    this.logEvent(
      TrackingEvent.playerStats,
      { drawings, guesses: guessing, games, level: user.level ?? 0, title: shownTitle(player) },
      true,
      true,
    );
  }

  /** Returns true also if a newer photo has replaced it. */
  private async storePhoto(unsent: string): Promise<boolean> {
    // Earlier versions of the game stored no time.
    const [png = '', chosenAt = nowMillis()] = unsent.split(' ');
    const photoUpdatedAt = Timestamp.fromMillis(Number(chosenAt));
    const path = avatarPath(this.playerId);
    let isReplaced = false;
    const findNewer = async () => {
      const stored = await this.repository.loadLatestUser();
      isReplaced = (stored?.photoUpdatedAt?.compare(photoUpdatedAt) ?? 0) > 0;
      return isReplaced;
    };
    const bytes = ByteBuffer.fromBase64(png).toBytes();
    if (!(await this.storage.uploadPng(path, bytes, photoPatience, findNewer))) return false;
    const photo = `${storageScheme}${path}`;
    return isReplaced || (await this.updatePlayerProfile({ photo, photoUpdatedAt })).ok;
  }

  private async sendLastPhoto(): Promise<void> {
    const unsent = unsentPhotos.getItem(photoKey(this.playerId));
    // Nobody is told if this fails, so the photo then stays for the next start.
    if (unsent && (await this.storePhoto(unsent))) this.forgetPhoto(unsent);
  }

  /** Keeps a photo that the player has chosen in the meantime. */
  private forgetPhoto(unsent: string): void {
    const key = photoKey(this.playerId);
    if (unsentPhotos.getItem(key) === unsent) unsentPhotos.removeItem(key);
  }

  private followOwnDocuments(): void {
    const report = (error: unknown) => console.error('The own player cannot be followed', error);
    this.resources.add(
      this.repository.playerUserDataStream(this.playerId).subscribe({
        next: (user) => {
          // A player who is still being created is published only when everything is stored.
          if (user.id !== '' && !isEmptyPlayer(this.currentPlayer)) this.take(user);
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

  private logCohort({ retention, activity, engagement }: PlayerCohort): void {
    this.logEvent(TrackingEvent.playerCohort, { retention, engagement, activity }, true, true);
  }
}
