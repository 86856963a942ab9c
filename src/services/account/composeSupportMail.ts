import { copyText } from '../../device/copyText';
import { openUrl } from '../../device/openUrl';
import { AuthSessionService } from '../../registry/contracts/AuthSessionService';
import { service } from '../../registry/services';
import { settings } from '../../settings';
import { showToast } from '../../ui/overlays/toasts';

/** Starts an e-mail to support. Without a mail program it copies the address and tells the player. */
export async function composeSupportMail(): Promise<void> {
  const { uid } = service(AuthSessionService).currentUser;
  const [address, subject, body] = [
    settings.supportAddress,
    'Scrawlix Me Support',
    `Player ID: ${uid}\n\nType your message here\n`,
  ].map(encodeURIComponent);
  if (await openUrl(`mailto:${address}?subject=${subject}&body=${body}`)) return;
  const message = `Kindly email to ${settings.supportAddress} to contact us`;
  const isCopied = await copyText(settings.supportAddress).then(
    () => true,
    () => false,
  );
  showToast(isCopied ? `${message}. The address is copied.` : message, {
    background: '#2196f3',
    textColor: '#fff',
  });
}
