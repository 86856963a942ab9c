import { useEffect, useMemo, useRef } from 'react';
import { isGroupMember, standingIn } from '../../data/groups/membershipRules';
import { GroupAvatar } from '../../profile/GroupAvatar';
import type { Group } from '../../records/groups/Group';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { goHome, HomeTab } from '../../services/home/homeNavigation';
import { useStream } from '../../state/useBloc';
import { useOnTop } from '../../ui/navigation/pageHooks';
import { AppPopup } from '../../ui/overlays/AppPopup';
import { showPopup } from '../../ui/overlays/showPopup';
import { Marked } from './notices';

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
  const isRemoved = group !== undefined && standingIn(group, playerId) === 'removed';
  useEffect(() => {
    if (!isOver || !isOnTop || endingGroups.has(last.current.id)) return;
    if (isRemoved) showKickedOutNotice(last.current);
    // Whoever left on another phone knows it.
    else if (group) goHome(HomeTab.groups);
    else showGroupDeletedNotice(last.current);
  }, [isOver, isRemoved, isOnTop, group]);
  return last.current;
}

const leave = () => goHome(HomeTab.groups);

export function showKickedOutNotice({ id, name }: Pick<Group, 'id' | 'name'>): void {
  showPopup(
    <AppPopup
      topView={
        <Marked by="alert_noti_icn">
          <GroupAvatar groupId={id} size={84} />
        </Marked>
      }
      title="You were kicked out!"
      message={
        <>
          Ask the owner or moderator to add you back to <b>'{name}'</b>
        </>
      }
      buttonLabel="OKAY"
      buttonWidth={260}
      height={240}
      onButton={leave}
    />,
    { back: 'stay' },
  );
}

export function showGroupDeletedNotice({ id, name }: Pick<Group, 'id' | 'name'>): void {
  showPopup(
    <AppPopup
      topView={
        <Marked by="delete_noti_icn">
          <GroupAvatar groupId={id} size={84} />
        </Marked>
      }
      title="Group Deleted"
      message={`${name || 'The group'} has been deleted by the owner`}
      buttonLabel="OKAY"
      buttonWidth={260}
      height={240}
      onButton={leave}
    />,
    { back: 'stay' },
  );
}
