import { AccountService } from '../registry/contracts/AccountService';
import { AudioService } from '../registry/contracts/AudioService';
import { AuthSessionService } from '../registry/contracts/AuthSessionService';
import { service } from '../registry/services';
import { Bloc } from '../state/Bloc';
import { showToast } from '../ui/overlays/toasts';

export interface SettingsState {
  readonly isSoundOn: boolean;
  /** Guests lose their account when they sign out. */
  readonly isGuest: boolean;
}

export type SettingsEvent =
  | { readonly type: 'SoundToggled'; readonly isOn: boolean }
  | { readonly type: 'PersonalDataRequested' }
  | { readonly type: 'AccountDeletionRequested' };

export class SettingsBloc extends Bloc<SettingsEvent, SettingsState> {
  constructor() {
    const { currentUser, isLinkedToFacebook } = service(AuthSessionService);
    super({
      isSoundOn: service(AudioService).enabled,
      isGuest: currentUser.providerId === undefined && !isLinkedToFacebook,
    });
  }

  protected async handle(event: SettingsEvent): Promise<void> {
    switch (event.type) {
      case 'SoundToggled':
        service(AudioService).setSoundEnabled(event.isOn);
        this.emit({ ...this.state, isSoundOn: event.isOn });
        return;
      case 'PersonalDataRequested':
        return service(AccountService).openDataRequestPage();
      case 'AccountDeletionRequested':
        return service(AccountService).openDeleteAccountPage();
    }
  }

  protected override onError(error: unknown, event: SettingsEvent): void {
    super.onError(error, event);
    showToast('That did not work. Please try again');
  }
}
