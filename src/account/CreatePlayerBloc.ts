import { validateUserName } from '../data/players/userNames';
import { isEmptyPlayer, type PlayerRecord } from '../records/PlayerRecord';
import { EditProfileStep, TrackingEvent } from '../records/tracking';
import type { AppAnalytics } from '../registry/contracts/AppAnalytics';
import type { AuthSessionService } from '../registry/contracts/AuthSessionService';
import type { OwnPlayer } from '../registry/contracts/OwnPlayer';
import type { PlayerCreation } from '../registry/contracts/PlayerCreation';
import type { PlayerSearchResult } from '../registry/contracts/PlayerSearch';
import { checkNameProfanity } from '../services/account/checkNameProfanity';
import { Bloc } from '../state/Bloc';
import { showToast } from '../ui/overlays/toasts';

/** `late`: no response after `creationTimeout`. The player can edit the form and tap again. */
type CreatePlayerStatus = 'unknown' | 'refresh' | 'creating' | 'late' | 'failed' | 'success' | 'error';

export interface CreatePlayerState {
  readonly status: CreatePlayerStatus;
  readonly name: string;
  /** Result of the check of the name in the field. Undefined while it is unknown. */
  readonly check?: PlayerSearchResult;
  /** The chosen picture, whether uploaded yet or not. */
  readonly photo?: Uint8Array;
}

export type CreatePlayerEvent =
  | { readonly type: 'UserNameEditedEvent'; readonly name: string }
  | { readonly type: 'NameCheckedEvent'; readonly result: PlayerSearchResult }
  | { readonly type: 'PhotoPickedEvent'; readonly photo: Uint8Array }
  | { readonly type: 'CreateEvent' };

export const shortestName = 5;
const creationTimeout = 12_000;

export interface CreatePlayerNeeds {
  readonly ownPlayer: Pick<OwnPlayer, 'uploadAvatar'>;
  readonly creation: PlayerCreation;
  readonly session: AuthSessionService;
  readonly analytics: AppAnalytics;
  /** Continues into the game after the player was created. */
  readonly onCreated: () => Promise<void>;
}

/** The form in which a new player chooses a name and a photo. */
export class CreatePlayerBloc extends Bloc<CreatePlayerEvent, CreatePlayerState> {
  private photoAddress = '';
  /** The chosen picture, if it could not be uploaded. */
  private unsentPhoto: Uint8Array | undefined;
  private lastSearchedName = '';
  /** Kept while the player types, since the same name may be typed again. */
  private lastCheck: PlayerSearchResult | undefined;
  private generatedName = '';
  private uploading: Promise<void> = Promise.resolve();
  private isCreating = false;
  private stopTimeout = () => {};

  constructor(private readonly needs: CreatePlayerNeeds) {
    super({ status: 'unknown', name: '' });
    this.resources.add(
      needs.creation.playerNameCheckResults.subscribe((result) =>
        this.add({ type: 'NameCheckedEvent', result }),
      ),
    );
    this.assignRandomUserName().catch((error) => console.error('No name can be suggested', error));
  }

  protected handle(event: CreatePlayerEvent): void | Promise<void> {
    switch (event.type) {
      case 'UserNameEditedEvent':
        return this.takeName(event.name);
      case 'NameCheckedEvent':
        this.lastCheck = event.result;
        this.emit({ ...this.state, check: this.checkOf(this.state.name) });
        return;
      case 'PhotoPickedEvent':
        return this.takePhoto(event.photo);
      case 'CreateEvent':
        return this.create();
    }
  }

  protected override onError(error: unknown, event: CreatePlayerEvent): void {
    super.onError(error, event);
    // Drops the result of the name check, which would still call the name available.
    if (event.type === 'CreateEvent') this.emit({ ...this.state, status: 'failed', check: undefined });
  }

  private takeName(name: string): void {
    this.emit({ ...this.state, status: 'refresh', name, check: this.checkOf(name) });
    const isKnown = name === this.lastSearchedName || name === this.generatedName;
    if (name !== '' && (name.length < shortestName || isKnown)) return;
    this.generatedName = '';
    this.lastSearchedName = name;
    this.needs.creation.checkPlayerName(name.toLowerCase());
    this.logStep(EditProfileStep.editNameSearch);
  }

  /** Returns the check's result only if it belongs to this name. */
  private checkOf(name: string): PlayerSearchResult | undefined {
    const query = name.toLowerCase();
    const message = checkNameProfanity(name);
    if (message) return { query, status: 'invalidSearchTerm', message, players: [] };
    return this.lastCheck?.query === query ? this.lastCheck : undefined;
  }

  private async takePhoto(photo: Uint8Array): Promise<void> {
    this.emit({ ...this.state, photo });
    this.uploading = this.needs.ownPlayer.uploadAvatar(photo).then((address) => {
      this.photoAddress = address ?? this.photoAddress;
      if (this.state.photo === photo) this.unsentPhoto = address ? undefined : photo;
    });
    await this.uploading;
    this.logStep(EditProfileStep.editPhotoComplete);
  }

  private async create(): Promise<void> {
    const { name, status } = this.state;
    if (status === 'creating' || status === 'success') return;
    if (name.length < shortestName) {
      this.emit({ ...this.state, status: 'error' });
      return;
    }
    if (validateUserName(name) !== undefined || checkNameProfanity(name)) return;
    this.emit({ ...this.state, status: 'creating' });
    this.stopTimeout();
    this.stopTimeout = this.resources.after(creationTimeout, () =>
      this.emit({ ...this.state, status: 'late', check: undefined }),
    );
    // The first request is still running and may yet create the player.
    if (this.isCreating) return;
    this.isCreating = true;
    let player: PlayerRecord;
    try {
      await this.uploading;
      const { displayName = '', photoUrl = '' } = this.needs.session.currentUser;
      player = await this.needs.creation.createPlayer(name, displayName, this.photoAddress || photoUrl);
    } finally {
      this.isCreating = false;
      this.stopTimeout();
    }
    if (!isEmptyPlayer(player)) void this.sendPhotoAgain();
    if (this.closed) return;
    if (isEmptyPlayer(player)) {
      // Another player took the name first. Check it again, so that the form says so.
      this.emit({ ...this.state, status: 'failed' });
      this.lastSearchedName = name;
      this.needs.creation.checkPlayerName(name.toLowerCase());
      return;
    }
    this.emit({ ...this.state, status: 'success' });
    this.logStep(EditProfileStep.complete);
    await this.needs.onCreated();
  }

  /** Once there is a player, the upload goes on for longer. */
  private async sendPhotoAgain(): Promise<void> {
    const { unsentPhoto, needs } = this;
    if (unsentPhoto && !(await needs.ownPlayer.uploadAvatar(unsentPhoto))) {
      showToast('Your photo could not be saved.');
    }
  }

  private async assignRandomUserName(): Promise<void> {
    const name = await this.needs.creation.generateAvailableUserName();
    if (this.state.name !== '' || name === '') return;
    this.generatedName = name;
    this.emit({ ...this.state, status: 'refresh', name });
  }

  private logStep(step: EditProfileStep): void {
    this.needs.analytics.logEvent(TrackingEvent.editProfile, { step }, true);
  }
}
