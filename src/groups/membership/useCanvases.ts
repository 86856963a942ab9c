import { useMemo } from 'react';
import type { GroupSlot } from '../../records/groups/GroupSlot';
import { GroupPlayService } from '../../registry/contracts/GroupPlayService';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';

const none: readonly GroupSlot[] = [];

/** Returns the group's canvases in use. */
export function useCanvases(groupId: string): readonly GroupSlot[] {
  const canvases = useMemo(() => service(GroupPlayService).slotsStream(groupId), [groupId]);
  return useStream(canvases, none);
}
