import { useEffect, useMemo } from 'react';
import type { Group } from '../../records/groups/Group';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { service } from '../../registry/services';
import { goHome, HomeTab } from '../../services/games/gameNavigation';
import { useStream } from '../../state/useBloc';
import { useOnTop } from '../../ui/navigation/pageHooks';
import { showJoinRefusal } from './notices';

/**
 * A page's group as it stands now. When the group is gone, or the player was removed from it, the page says so and
 * leads home.
 */
export function useGroup(first: Group): Group {
  const groups = service(GroupsService);
  const stream = useMemo(() => groups.groupStream(first.id), [groups, first.id]);
  const group = useStream<Group | undefined>(stream, first);
  const isOnTop = useOnTop();
  const isGone = group === undefined;
  useEffect(() => {
    if (!isGone || !isOnTop) return;
    goHome(HomeTab.groups);
    showJoinRefusal('gone', first);
  }, [isGone, isOnTop, first]);
  return group ?? first;
}
