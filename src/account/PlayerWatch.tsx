import { watchBackground } from '../device/Lifecycle';
import type { PlayerAnnouncement, PrivateUserData } from '../records/PrivateUserData';
import type { OwnPlayer } from '../registry/contracts/OwnPlayer';
import type { PlayerPresence } from '../registry/contracts/PlayerPresence';
import type { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { serviceKey } from '../registry/Registry';
import { finishFacebookLink } from '../services/account/linkFacebookAccount';
import { Disposer } from '../state/Disposer';
import { AppPopup } from '../ui/overlays/AppPopup';
import { showPopup } from '../ui/overlays/showPopup';
import { ellipsize } from '../ui/text';

const announcementKey = '_announcementId';

/** Background tasks for the signed-in player. */
export class PlayerWatch {
  private readonly resources = new Disposer();
  private shownId = '';

  constructor(
    player: OwnPlayer,
    presence: PlayerPresence,
    private readonly preferences: PreferenceStore,
  ) {
    // The player counts as online only while the game is in the foreground.
    this.resources.add(watchBackground((state) => void presence.setPresence(state === 'resumed')));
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
}
export const PlayerWatchKey = serviceKey<PlayerWatch>('PlayerWatch');
