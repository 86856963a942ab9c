import { openUrl } from '../../device/openUrl';
import { AuthSessionService } from '../../registry/contracts/AuthSessionService';
import { service } from '../../registry/services';
import { settings } from '../../settings';
import { showToast } from '../../ui/overlays/toasts';

/** Starts an e-mail to the people behind the game, or tells where to write. */
export async function composeSupportMail(): Promise<void> {
  const { uid } = service(AuthSessionService).currentUser;
  const [address, subject, body] = [
    settings.supportAddress,
    'Scrawlix Me Support',
    `Player ID: ${uid}\n\nType your message here\n`,
  ].map(encodeURIComponent);
  if (await openUrl(`mailto:${address}?subject=${subject}&body=${body}`)) return;
  showToast(`Kindly email to ${settings.supportAddress} to contact us`, {
    background: '#2196f3',
    textColor: '#fff',
  });
}
