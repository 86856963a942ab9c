import { useMemo } from 'react';
import type { GroupMember } from '../../records/groups/GroupMember';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';

const nobody: readonly GroupMember[] = [];

/** Returns the group's records about its members. */
export function useMembers(groupId: string): readonly GroupMember[] {
  const groups = service(GroupsService);
  const members = useMemo(() => groups.groupMembersStream(groupId), [groups, groupId]);
  return useStream(members, nobody);
}
