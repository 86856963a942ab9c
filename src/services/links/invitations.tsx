import { shareText } from '../../device/shareText';
import { TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { settings } from '../../settings';
import { showToast } from '../../ui/overlays/toasts';
import { picture } from '../../ui/pictures/picture';

/** Returns a link that opens the game, or its web page, with an invitation from a player or group. */
function invitationLink(query: Readonly<Record<string, string>>): string {
  const link = new URL('/invite', settings.linkHost || location.origin);
  for (const [key, value] of Object.entries(query)) link.searchParams.set(key, value);
  return link.href;
}

const playerInviteLink = (): string => invitationLink({ playerId: service(OwnPlayer).playerId });

export const groupInviteLink = (groupId: string, inviterId: string): string =>
  invitationLink({ groupId, by: inviterId });

/** Shares an invitation to play with the signed-in player. */
export const inviteFriends = (): Promise<void> =>
  shareInvitation(
    'Hey! I am creating super cool drawings in this new game - Scrawlix Me. ' +
      `Wanna join me and guess my scrawlixes? To play with me, click ${playerInviteLink()}`,
  );

/** Offers a text with a link to the device's other apps, and tells the player if it was copied instead. */
export async function shareInvitation(text: string): Promise<void> {
  try {
    const outcome = await shareText(text);
    const icon = <img src={picture('toast_link_icn')} alt="" />;
    if (outcome === 'copied') showToast('Invitation copied. Paste it to a friend!', { isDone: true, icon });
    service(AppAnalytics).logEvent(TrackingEvent.playerInvite);
  } catch (error) {
    console.error('The invitation cannot be shared', error);
    showToast('The invitation could not be shared.');
  }
}
