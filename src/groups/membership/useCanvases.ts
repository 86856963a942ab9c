import { useMemo } from 'react';
import type { GroupSlot } from '../../records/groups/GroupSlot';
import { GroupPlayService } from '../../registry/contracts/GroupPlayService';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';

const none: readonly GroupSlot[] = [];

/** Returns all canvases of the group, including those that are used up. */
export function useCanvases(groupId: string): readonly GroupSlot[] {
  const play = service(GroupPlayService);
  const canvases = useMemo(() => play.slotsStream(groupId), [play, groupId]);
  return useStream(canvases, none);
}
