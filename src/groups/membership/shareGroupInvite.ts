import type { Group } from '../../records/groups/Group';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { groupInviteLink, shareInvitation } from '../../services/links/invitations';

/** Shares a link that invites to the group. */
export const shareGroupInvite = ({ id, name }: Group): Promise<void> =>
  shareInvitation(
    `Hey! Dive into some serious fun with my group ${name}. Join me and a bunch of awesome friends to draw & ` +
      'guess scrawlixes. Click this link to join our epic battle - ' +
      groupInviteLink(id, service(OwnPlayer).playerId),
  );
