import { distinctUntilChanged, map, type Observable, of, switchMap } from 'rxjs';
import { storageScheme, type UserData, visiblePhoto } from '../../records/UserData';
import type { PlayerAvatars } from '../../registry/contracts/PlayerAvatars';
import type { StorageService } from '../../registry/contracts/StorageService';
import { latestAddress } from '../storage/latestAddress';
import { SharedStreams } from '../streams';

/** Finds the URL of a player's photo. */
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
        // A new photo has the same path, so the time of the change is compared, too.
        distinctUntilChanged((one, other) => photoKey(one) === photoKey(other)),
        switchMap((user) => this.resolve(user)),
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

  /** Returns the last known URL, which can be shown at once; undefined if none was loaded yet. */
  cachedAvatarUrl(playerId: string): string | undefined {
    return this.known.get(playerId);
  }

  close(): void {
    this.streams.close();
  }

  private resolve(user: UserData): Observable<string> {
    const photo = visiblePhoto(user, this.ownId);
    if (!photo.startsWith(storageScheme)) return of(photo);
    return latestAddress(this.storage, photo.slice(storageScheme.length));
  }
}

const photoKey = ({ photo, updatedAt, hideAvatar }: UserData): string =>
  `${photo} ${photo?.startsWith(storageScheme) ? updatedAt?.toMillis() : ''} ${hideAvatar}`;
