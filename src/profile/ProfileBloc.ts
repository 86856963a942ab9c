import type { Observable } from 'rxjs';
import { type ListedDrawing, ownDrawingsPageSize } from '../data/drawings/ownDrawingsPage';
import { membershipIn } from '../data/groups/membershipRules';
import type { Group } from '../records/groups/Group';
import type { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { Bloc } from '../state/Bloc';

export type ProfileEvent =
  | { readonly type: 'LoadMoreProfileDrawings' }
  /** A square PNG. */
  | { readonly type: 'ProfilePhotoPicked'; readonly photo: Uint8Array }
  | { readonly type: 'ProfileNameChanged'; readonly name: string };

export interface ProfileState {
  /** The drawings loaded so far, newest first. */
  readonly drawings: readonly ListedDrawing[];
  /** Tells if there are more drawings to load. */
  readonly more: 'maybe' | 'loading' | 'failed' | 'none';
  /** Groups that the player owns come first, then those that the player moderates. */
  readonly groups: readonly Group[];
  /** The photo that was just chosen, shown before the upload has finished. */
  readonly photo: Uint8Array | undefined;
}

export interface ProfileOptions {
  readonly player: Pick<OwnPlayer, 'playerId' | 'updateDisplayName' | 'unsentPhoto' | 'uploadAvatar'>;
  readonly groups: Observable<readonly Group[]>;
  readonly loadDrawings: (after?: ListedDrawing) => Promise<readonly ListedDrawing[]>;
  readonly onFailure: (message: string) => void;
}

const order = ['owner', 'moderator', 'member'];

/** State of the player's own profile: drawings, groups, name and photo. */
export class ProfileBloc extends Bloc<ProfileEvent, ProfileState> {
  constructor(private readonly options: ProfileOptions) {
    super({ drawings: [], more: 'maybe', groups: [], photo: options.player.unsentPhoto });
    const { playerId } = options.player;
    const place = (group: Group) => order.indexOf(membershipIn(group, playerId));
    this.resources.add(
      options.groups.subscribe({
        next: (groups) =>
          this.emit({
            ...this.state,
            groups: [...groups].sort((one, other) => place(one) - place(other)),
          }),
        error: (error) => console.error('The groups of the profile cannot be followed', error),
      }),
    );
    this.add({ type: 'LoadMoreProfileDrawings' });
  }

  protected handle(event: ProfileEvent): Promise<void> {
    switch (event.type) {
      case 'LoadMoreProfileDrawings':
        return this.loadMore();
      case 'ProfilePhotoPicked':
        return this.changePhoto(event.photo);
      case 'ProfileNameChanged':
        return this.changeName(event.name);
    }
  }

  private async loadMore(): Promise<void> {
    if (this.state.more === 'loading' || this.state.more === 'none') return;
    this.emit({ ...this.state, more: 'loading' });
    try {
      const page = await this.options.loadDrawings(this.state.drawings.at(-1));
      const { drawings } = this.state;
      const known = new Set(drawings.map(({ id }) => id));
      this.emit({
        ...this.state,
        drawings: [...drawings, ...page.filter(({ id }) => !known.has(id))],
        more: page.length < ownDrawingsPageSize ? 'none' : 'maybe',
      });
    } catch (error) {
      console.error('The own drawings cannot be read', error);
      this.emit({ ...this.state, more: 'failed' });
    }
  }

  private async changePhoto(photo: Uint8Array): Promise<void> {
    this.emit({ ...this.state, photo });
    if (await this.options.player.uploadAvatar(photo)) return;
    // The player may have chosen another photo in the meantime.
    if (this.state.photo === photo) this.emit({ ...this.state, photo: undefined });
    this.options.onFailure('Your photo could not be saved.');
  }

  private async changeName(name: string): Promise<void> {
    if (!(await this.options.player.updateDisplayName(name))) {
      this.options.onFailure('Your name could not be saved.');
    }
  }
}
