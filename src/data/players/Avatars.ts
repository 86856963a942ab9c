import { concatMap, distinctUntilChanged, firstValueFrom, map, type Observable } from 'rxjs';
import { BackendError } from '../../backend/BackendError';
import { isPhotoAddress, storageScheme, type UserData } from '../../records/UserData';
import type { PlayerAvatars } from '../../registry/contracts/PlayerAvatars';
import type { StorageService } from '../../registry/contracts/StorageService';
import { SharedStreams } from '../streams';

const attempts = 3;

/** Turns the photo of a player's record into an address that a picture can load. */
export class Avatars implements PlayerAvatars {
  private readonly streams: SharedStreams<string>;
  private readonly known = new Map<string, string>();

  constructor(
    private readonly storage: StorageService,
    private readonly ownId: string,
    userStream: (playerId: string) => Observable<UserData>,
  ) {
    this.streams = new SharedStreams((playerId) =>
      userStream(playerId).pipe(
        // A new photo keeps its path, so the time of the change tells them apart.
        distinctUntilChanged((one, other) => photoKey(one) === photoKey(other)),
        concatMap((user) => this.resolve(user)),
        map((address) => {
          this.known.set(playerId, address);
          return address;
        }),
        distinctUntilChanged(),
      ),
    );
  }

  avatarStream(playerId: string): Observable<string> {
    return this.streams.of(playerId);
  }

  /** The last known address, for the first picture; undefined while nobody has asked yet. */
  cachedAvatarUrl(playerId: string): string | undefined {
    return this.known.get(playerId);
  }

  async avatarUrlFor(playerId: string): Promise<string> {
    return this.known.get(playerId) ?? firstValueFrom(this.avatarStream(playerId), { defaultValue: '' });
  }

  close(): void {
    this.streams.close();
  }

  private async resolve(user: UserData): Promise<string> {
    const photo = user.hideAvatar && user.id !== this.ownId ? '' : (user.photo ?? '');
    if (!isPhotoAddress(photo, user.id)) return '';
    if (!photo.startsWith(storageScheme)) return photo;
    const path = photo.slice(storageScheme.length);
    this.storage.forgetUrl(path);
    try {
      return await this.fetchAvatarUrl(path);
    } catch (error) {
      console.warn(`There is no picture at ${path}`, error);
      return '';
    }
  }

  /** Tries again when only the line was bad. */
  private async fetchAvatarUrl(path: string): Promise<string> {
    for (let attempt = 1; ; attempt++) {
      try {
        return await this.storage.downloadUrlCached(path);
      } catch (error) {
        if (attempt === attempts || !isNetworkFailure(error)) throw error;
        const wait = 500 * 2 ** attempt * (1 + 0.25 * (2 * Math.random() - 1));
        await new Promise((resolve) => setTimeout(resolve, wait));
      }
    }
  }
}

const photoKey = ({ photo, updatedAt, hideAvatar }: UserData): string =>
  `${photo} ${photo?.startsWith(storageScheme) ? updatedAt?.toMillis() : ''} ${hideAvatar}`;

function isNetworkFailure(error: unknown): boolean {
  return error instanceof BackendError && ['unavailable', 'deadline-exceeded'].includes(error.code);
}
