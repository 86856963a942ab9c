import { useMemo } from 'react';
import type { GroupSlot } from '../../records/groups/GroupSlot';
import { GroupPlayService } from '../../registry/contracts/GroupPlayService';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';
import { useLoaded } from '../../state/useLoaded';

const none: readonly GroupSlot[] = [];

/** Returns all canvases of the group, including those that are used up. */
export function useCanvases(groupId: string): readonly GroupSlot[] {
  const play = service(GroupPlayService);
  const inUse = useStream(
    useMemo(() => play.slotsStream(groupId), [play, groupId]),
    none,
  );
  const loaded = useLoaded(() => play.loadGroupSlots(groupId), groupId) ?? none;
  return useMemo(
    () => [...new Map([...loaded, ...inUse].map((slot) => [slot.id, slot])).values()],
    [loaded, inUse],
  );
}
