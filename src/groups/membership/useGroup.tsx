import { useEffect, useMemo, useRef } from 'react';
import { isGroupMember, membershipEnd } from '../../data/groups/membershipRules';
import { GroupAvatar } from '../../profile/GroupAvatar';
import type { Group } from '../../records/groups/Group';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { HomeTab, returnHome } from '../../services/home/homeNavigation';
import { useUnfinishedTurn } from '../../services/turns/unfinishedTurn';
import { useStream } from '../../state/useBloc';
import { useOnTop } from '../../ui/navigation/pageHooks';
import type { Overlay } from '../../ui/overlays/overlays';
import { groupDeletedNotice, Marked, type Notice, showNotice } from './notices';

/**
 * Returns the current state of a page's group. When the player is removed or the group deleted, the page on top says
 * so and leads home. If the player has left, it leads home without a message.
 */
export function useGroup(first: Group): Group {
  const groups = service(GroupsService);
  const { playerId } = service(OwnPlayer);
  const stream = useMemo(() => groups.groupStream(first.id), [groups, first.id]);
  const group = useStream<Group | undefined>(stream, first);
  const latest = useRef(first);
  const latestAsMember = useRef(first);
  if (group) latest.current = group;
  if (group && isGroupMember(group, playerId)) latestAsMember.current = group;

  const end = membershipEnd(latestAsMember.current, group, playerId);
  // A turn on this page is over, too: whatever opens now replaces it without a question.
  useUnfinishedTurn(undefined, !end);
  const isOnTop = useOnTop();
  useEffect(() => {
    if (!end || !isOnTop) return;
    if (end === 'own') return returnHome(HomeTab.groups);
    const notice =
      end === 'removed' ? showKickedOutNotice(latest.current) : showEnd(groupDeletedNotice(latest.current));
    // Closes the message if the player is let in again, who can then continue.
    return () => notice.close();
  }, [end, isOnTop]);
  return latest.current;
}

/** The page can't be used any more, so closing the message leads home, and Back doesn't close it. */
const showEnd = (notice: Notice): Overlay =>
  showNotice({ ...notice, onClose: () => returnHome(HomeTab.groups), back: 'stay' });

export const showKickedOutNotice = ({ id, name }: Pick<Group, 'id' | 'name'>): Overlay =>
  showEnd({
    picture: (
      <Marked by="alert_noti_icn">
        <GroupAvatar groupId={id} size={84} />
      </Marked>
    ),
    title: 'You were kicked out!',
    message: (
      <>
        Ask the owner or moderator to add you back to <b>'{name}'</b>
      </>
    ),
  });
