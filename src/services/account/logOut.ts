import { AuthSessionService } from '../../registry/contracts/AuthSessionService';
import { service } from '../../registry/services';
import { whileWaiting } from '../../ui/loading/showWaiting';
import { showToast } from '../../ui/overlays/toasts';

/**
 * Signs the player out. Not tied to a page, so that it finishes even if all pages are closed meanwhile. The loading
 * flow notices the sign-out and opens the next screen.
 */
export async function logOut(): Promise<void> {
  try {
    // This may take a while, since the last moves may still have to be sent.
    await whileWaiting(() => service(AuthSessionService).logOut(), 'Logging out');
  } catch (error) {
    console.error('Signing out has failed', error);
    showToast('You are still signed in. Please try again');
  }
}
