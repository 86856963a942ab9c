import { useEffect, useMemo, useRef } from 'react';
import { isGroupMember, standingIn } from '../../data/groups/membershipRules';
import type { Group } from '../../records/groups/Group';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { goHome, HomeTab } from '../../services/games/gameNavigation';
import { useStream } from '../../state/useBloc';
import { useOnTop } from '../../ui/navigation/pageHooks';
import { showJoinRefusal } from './notices';

/** Groups that the player is ending: that they go is no news. */
export const endingGroups = new Set<string>();

/**
 * A page's group as it stands now. When the group is gone, or the player was removed from it, the page on top says
 * so and leads home.
 */
export function useGroup(first: Group): Group {
  const groups = service(GroupsService);
  const { playerId } = service(OwnPlayer);
  const stream = useMemo(() => groups.groupStream(first.id), [groups, first.id]);
  const group = useStream<Group | undefined>(stream, first);
  const isOnTop = useOnTop();
  const wasMember = useRef(false);
  wasMember.current ||= group !== undefined && isGroupMember(group, playerId);
  const isRemoved = wasMember.current && group !== undefined && standingIn(group, playerId) === 'removed';
  const end = group === undefined ? 'gone' : isRemoved ? 'kicked' : undefined;
  useEffect(() => {
    if (!end || !isOnTop || endingGroups.has(first.id)) return;
    goHome(HomeTab.groups);
    showJoinRefusal(end, first);
  }, [end, isOnTop, first]);
  return group ?? first;
}
