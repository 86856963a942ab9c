import { hasLevel } from '../records/PlayerRecord';
import { InAppNotificationService } from '../registry/contracts/InAppNotificationService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { Players } from '../registry/contracts/Players';
import { hasService, service } from '../registry/services';
import { showToast } from '../ui/overlays/toasts';
import { savePendingInvitation } from './pendingInvitation';
import { readInvitation } from './readInvitation';

/** Shows an invitation as a banner. It is saved if the game is still loading or the player hasn't practised yet. */
export async function followLink(link: URL): Promise<void> {
  if (!hasService(OwnPlayer) || !hasLevel(service(OwnPlayer).currentPlayer))
    return savePendingInvitation(link);
  const invitation = await readInvitation(link, service(OwnPlayer), service(Players));
  if (invitation === 'broken') showToast('This invitation is no longer valid');
  else if (invitation) {
    const inviterId = link.searchParams.get('by') ?? '';
    service(InAppNotificationService).bannerEvents.next(
      invitation.kind === 'gameInvite'
        ? { kind: 'inviteFriend', subjectId: invitation.player.user.id }
        : { kind: 'groupInviteFriend', subjectId: invitation.groupId, inviterId },
    );
  }
}
