import { AuthSessionService } from '../../registry/contracts/AuthSessionService';
import { service } from '../../registry/services';
import { showWaiting } from '../../ui/loading/showWaiting';
import { showToast } from '../../ui/overlays/toasts';

/**
 * Belongs to no page: a player who is shown out at the same moment is signed out all the same. The loading flow notices
 * and takes over from here.
 */
export async function logOut(): Promise<void> {
  // What was played last may still be on its way.
  const waiting = showWaiting('Logging out');
  try {
    await service(AuthSessionService).logOut();
  } catch (error) {
    console.error('Signing out has failed', error);
    showToast('You are still signed in. Please try again');
  } finally {
    waiting.close();
  }
}
