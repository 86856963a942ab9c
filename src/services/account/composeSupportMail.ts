import { openUrl } from '../../device/openUrl';
import { AuthSessionService } from '../../registry/contracts/AuthSessionService';
import { service } from '../../registry/services';
import { settings } from '../../settings';
import { showToast } from '../../ui/overlays/toasts';

/** Where there is a clipboard that takes it. */
async function copy(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return false;
  }
}

/** Starts an e-mail to the people behind the game, or copies the address and tells where to write. */
export async function composeSupportMail(): Promise<void> {
  const { uid } = service(AuthSessionService).currentUser;
  const [address, subject, body] = [
    settings.supportAddress,
    'Scrawlix Me Support',
    `Player ID: ${uid}\n\nType your message here\n`,
  ].map(encodeURIComponent);
  if (await openUrl(`mailto:${address}?subject=${subject}&body=${body}`)) return;
  const message = `Kindly email to ${settings.supportAddress} to contact us`;
  showToast((await copy(settings.supportAddress)) ? `${message}. The address is copied.` : message, {
    background: '#2196f3',
    textColor: '#fff',
  });
}
