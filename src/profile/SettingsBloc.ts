import type { AccountService } from '../registry/contracts/AccountService';
import type { AudioService } from '../registry/contracts/AudioService';
import type { AuthSessionService } from '../registry/contracts/AuthSessionService';
import { Bloc } from '../state/Bloc';

export interface SettingsState {
  readonly isSoundOn: boolean;
  /** Guests lose their account when they sign out. */
  readonly isGuest: boolean;
}

export type SettingsEvent =
  | { readonly type: 'SoundToggled'; readonly isOn: boolean }
  | { readonly type: 'PersonalDataRequested' }
  | { readonly type: 'AccountDeletionRequested' };

interface SettingsNeeds {
  readonly audio: AudioService;
  readonly account: AccountService;
  readonly session: AuthSessionService;
  /** Shows an error message to the player. */
  readonly onFailure: (message: string) => void;
}

export class SettingsBloc extends Bloc<SettingsEvent, SettingsState> {
  constructor(private readonly needs: SettingsNeeds) {
    super({
      isSoundOn: needs.audio.enabled,
      isGuest: needs.session.currentUser.providerId === undefined && !needs.session.isLinkedToFacebook,
    });
  }

  protected async handle(event: SettingsEvent): Promise<void> {
    const { audio, account } = this.needs;
    switch (event.type) {
      case 'SoundToggled':
        audio.setSoundEnabled(event.isOn);
        this.emit({ ...this.state, isSoundOn: event.isOn });
        return;
      case 'PersonalDataRequested':
        return account.openDataRequestPage();
      case 'AccountDeletionRequested':
        return account.openDeleteAccountPage();
    }
  }

  protected override onError(error: unknown, event: SettingsEvent): void {
    super.onError(error, event);
    this.needs.onFailure('That did not work. Please try again');
  }
}
