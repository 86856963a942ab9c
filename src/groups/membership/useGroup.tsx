import { type ReactNode, useEffect, useMemo, useRef } from 'react';
import { isGroupMember, membershipIn } from '../../data/groups/membershipRules';
import { GroupAvatar } from '../../profile/GroupAvatar';
import type { Group } from '../../records/groups/Group';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { goHome, HomeTab } from '../../services/home/homeNavigation';
import { useStream } from '../../state/useBloc';
import { useOnTop } from '../../ui/navigation/pageHooks';
import type { PictureName } from '../../ui/pictures/picture';
import { Marked, showNotice } from './notices';

/** Groups that the player is ending: that they go is no news. */
export const endingGroups = new Set<string>();

/** The page's group as it stands now. When it is deleted, or the player removed from it, the page says so and leads home. */
export function useGroup(first: Group): Group {
  const groups = service(GroupsService);
  const { playerId } = service(OwnPlayer);
  const stream = useMemo(() => groups.groupStream(first.id), [groups, first.id]);
  const group = useStream<Group | undefined>(stream, first);
  const last = useRef(first);
  const wasMember = useRef(false);
  const isOnTop = useOnTop();

  const isMember = group !== undefined && isGroupMember(group, playerId);
  if (isMember) wasMember.current = true;
  if (group) last.current = group;
  const isOver = group === undefined || (wasMember.current && !isMember);
  const isRemoved = group !== undefined && membershipIn(group, playerId) === 'removed';
  useEffect(() => {
    if (!isOver || !isOnTop || endingGroups.has(last.current.id)) return;
    if (isRemoved) showKickedOutNotice(last.current);
    // Whoever left on another phone knows it.
    else if (group) goHome(HomeTab.groups);
    else showGroupDeletedNotice(last.current);
  }, [isOver, isRemoved, isOnTop, group]);
  return last.current;
}

/** The page is of no use any more: reading leads home, and there is no way back past it. */
const showEnd = (id: string, sign: PictureName, title: string, message: ReactNode): void =>
  showNotice({
    picture: (
      <Marked by={sign}>
        <GroupAvatar groupId={id} size={84} />
      </Marked>
    ),
    title,
    message,
    onClose: () => goHome(HomeTab.groups),
    back: 'stay',
  });

export function showKickedOutNotice({ id, name }: Pick<Group, 'id' | 'name'>): void {
  const message = (
    <>
      Ask the owner or moderator to add you back to <b>'{name}'</b>
    </>
  );
  showEnd(id, 'alert_noti_icn', 'You were kicked out!', message);
}

function showGroupDeletedNotice({ id, name }: Group): void {
  showEnd(id, 'delete_noti_icn', 'Group Deleted', `${name || 'The group'} has been deleted by the owner`);
}
