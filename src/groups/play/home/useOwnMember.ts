import { useMemo } from 'react';
import type { GroupMember } from '../../../records/groups/GroupMember';
import { GroupsService } from '../../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import { useStream } from '../../../state/useBloc';

const nobody: readonly GroupMember[] = [];

/** The player's own place in the group; undefined for guests. */
export function useOwnMember(groupId: string): GroupMember | undefined {
  const groups = service(GroupsService);
  const members = useStream(
    useMemo(() => groups.groupMembersStream(groupId), [groups, groupId]),
    nobody,
  );
  return members.find(({ playerId }) => playerId === service(OwnPlayer).playerId);
}
