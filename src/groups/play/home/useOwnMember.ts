import type { GroupMember } from '../../../records/groups/GroupMember';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import { useMembers } from '../../membership/useMembers';

/** The player's own place in the group; undefined for guests. */
export const useOwnMember = (groupId: string): GroupMember | undefined =>
  useMembers(groupId).find(({ playerId }) => playerId === service(OwnPlayer).playerId);
