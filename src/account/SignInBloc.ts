import { AuthSessionService } from '../registry/contracts/AuthSessionService';
import { service } from '../registry/services';
import { isTrackingRefused, trackingRefusedText } from '../services/account/trackingRefusal';
import { Bloc } from '../state/Bloc';
import { showToast } from '../ui/overlays/toasts';

export type SignInEvent = {
  readonly type: 'FacebookSignInEvent' | 'AppleSignInEvent' | 'GuestSignInEvent';
};

/** Handles the sign-in buttons. The loading stages tell the result. */
export class SignInBloc extends Bloc<SignInEvent, undefined> {
  private isSigningIn = false;

  constructor() {
    super(undefined);
  }

  protected async handle(event: SignInEvent): Promise<void> {
    // Ignores a second button that is tapped during a sign-in.
    if (this.isSigningIn) return;
    this.isSigningIn = true;
    const session = service(AuthSessionService);
    const signIn = {
      FacebookSignInEvent: () => session.signInWithFacebook(),
      AppleSignInEvent: () => session.signInWithApple(),
      GuestSignInEvent: () => session.signInAsGuest(),
    }[event.type];
    try {
      await signIn();
    } finally {
      this.isSigningIn = false;
    }
  }

  protected override onError(error: unknown, event: SignInEvent): void {
    super.onError(error, event);
    showToast(isTrackingRefused(error) ? trackingRefusedText : 'Signing in did not work. Please try again');
  }
}
