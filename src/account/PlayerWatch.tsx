import { watchLifecycle } from '../device/Lifecycle';
import { watchLinks } from '../device/launchLink';
import { hasLevel } from '../records/PlayerRecord';
import type { PlayerAnnouncement, PrivateUserData } from '../records/PrivateUserData';
import { InAppNotificationService } from '../registry/contracts/InAppNotificationService';
import type { OwnPlayer } from '../registry/contracts/OwnPlayer';
import type { PlayerPresence } from '../registry/contracts/PlayerPresence';
import { Players } from '../registry/contracts/Players';
import type { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { serviceKey } from '../registry/Registry';
import { service } from '../registry/services';
import { finishFacebookLink } from '../services/account/linkFacebookAccount';
import { Disposer } from '../state/Disposer';
import { AppPopup } from '../ui/overlays/AppPopup';
import { showPopup } from '../ui/overlays/showPopup';
import { showToast } from '../ui/overlays/toasts';
import { ellipsize } from '../ui/text';
import { savePendingInvitation } from './pendingInvitation';
import { readInvitation } from './readInvitation';

const announcementKey = '_announcementId';

/** Background tasks for the signed-in player. */
export class PlayerWatch {
  private readonly resources = new Disposer();
  private shownId = '';

  constructor(
    private readonly player: OwnPlayer,
    presence: PlayerPresence,
    private readonly preferences: PreferenceStore,
  ) {
    // The player counts as online only while the game is in the foreground.
    this.resources.add(watchLifecycle((state) => void presence.setPresence(state === 'resumed')));
    this.resources.add(watchLinks((link) => void this.followLink(link)));
    this.resources.add(finishFacebookLink());
    this.resources.add(
      player.privateUsers.subscribe(({ playerAnnouncement }: PrivateUserData) => {
        if (playerAnnouncement?.type?.toLowerCase() === 'warning') this.warn(playerAnnouncement);
      }),
    );
  }

  close(): void {
    this.resources.dispose();
  }

  /** Shows an announcement until the player confirms it. Each one shows once. */
  private warn({ id, message }: PlayerAnnouncement): void {
    if (id === this.shownId || id === this.preferences.readPreferenceString(announcementKey)) return;
    this.shownId = id;
    const popup = showPopup(
      <AppPopup
        title="Warning"
        message={ellipsize(message, 180)}
        image="popup_error"
        isBadgeBare
        buttonLabel="Okay"
        closeOnButton={false}
        onButton={async () => {
          await this.preferences.setStringPreference(announcementKey, id);
          popup.close();
        }}
      />,
      { over: 'app', back: 'stay' },
    );
    this.resources.add(() => popup.close());
  }

  private async followLink(link: URL): Promise<void> {
    // New players finish the practice game first.
    if (!hasLevel(this.player.currentPlayer)) return savePendingInvitation(link);
    const invitation = await readInvitation(link, this.player, service(Players));
    if (invitation === 'broken') showToast('This invitation is no longer valid');
    else if (invitation) {
      const inviterId = link.searchParams.get('by') ?? '';
      service(InAppNotificationService).bannerEvents.next(
        invitation.kind === 'gameInvite'
          ? { kind: 'inviteFriend', subjectId: invitation.player.user.id }
          : { kind: 'groupInviteFriend', subjectId: invitation.groupId, inviterId, fromLink: true },
      );
    }
  }
}
export const PlayerWatchKey = serviceKey<PlayerWatch>('PlayerWatch');
