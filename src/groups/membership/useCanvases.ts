import { useMemo } from 'react';
import type { GroupSlot } from '../../records/groups/GroupSlot';
import { GroupPlayService } from '../../registry/contracts/GroupPlayService';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';

const none: readonly GroupSlot[] = [];

/** All canvases that the group has had, used-up ones too. */
export function useCanvases(groupId: string): readonly GroupSlot[] {
  const play = service(GroupPlayService);
  const canvases = useMemo(() => play.slotsStream(groupId), [play, groupId]);
  return useStream(canvases, none);
}
