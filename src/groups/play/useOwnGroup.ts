import { useEffect } from 'react';
import { isGroupMember } from '../../data/groups/membershipRules';
import type { Group } from '../../records/groups/Group';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { goHome, HomeTab } from '../../services/games/gameNavigation';
import { showJoinRefusal } from '../membership/notices';
import { useGroup } from '../membership/useGroup';

/** The group of a page that is for members alone: who was removed learns it and is led home. */
export function useOwnGroup(first: Group): Group {
  const group = useGroup(first);
  const isRemoved = !isGroupMember(group, service(OwnPlayer).playerId);
  useEffect(() => {
    if (!isRemoved) return;
    goHome(HomeTab.groups);
    showJoinRefusal('kicked', first);
  }, [isRemoved, first]);
  return group;
}
